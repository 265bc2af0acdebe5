/*
 * Keeps two dictionaries of texts by key, one in the player's language and one in Chinese, and
 * turns keys and received strings into what is shown. The built-in core texts come first, then two
 * downloaded files, then the texts of single maps; each layer overwrites equal keys of the one
 * before. Lookups by key end in GetById, while received strings pass through Resolve, which tells
 * by their first two characters whether they are a key or a JSON object with parameters. After a
 * change of language the dictionaries keep their old texts until they are loaded again.
 */
#include "client/core/texts/Localization.h"

#include "client/core/ConfigSets.h"
#include "client/core/GameSwitches.h"
#include "client/core/Manager.h"
#include "client/core/texts/MapLocalization.h"
#include "client/core/texts/TextFile.h"
#include "config/tables/battlefield.h"
#include "engine/Log.h"
#include "engine/assets/Bundle.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/files/Files.h"
#include "engine/text/Culture.h"
#include "engine/text/Isolate.h"
#include "engine/text/ReplaceAll.h"
#include "protocol/messages/lobby/login.h"
#include "toolkit/widgets/RichText.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <charconv>
#include <optional>

using nlohmann::json;

namespace {

constexpr std::string_view Marker = "##";
constexpr std::string_view ParametersMarker = "@@";

std::string CoreFile(Language language)
{
    return fmt::format("txt_core_{}", NameOf(language));
}

// For German, "client" gives "txt_client_ge.csv". InitLanguage looks for the same files that
// LoadOtherFile reads, so both take the name from here.
std::string DownloadedFile(std::string_view kind, Language language)
{
    return fmt::format("txt_{}_{}.csv", kind, NameOf(language));
}

// For the other three, Get hands back the key itself and Resolve refuses, so TryParse returns a
// received string as it came.
bool HasTexts(Language language)
{
    return language != Language::none && language != Language::debug && language != Language::unkown;
}

// A key that is already there gets the new text, so the order of the loads decides which file
// wins.
void AddTexts(Localization::Texts& texts, std::string_view lines, bool breaks)
{
    ReadTexts(lines, breaks, [&](const std::string& key, std::string text) { texts[key] = std::move(text); });
}

void LoadCore(Localization::Texts& texts, Language language)
{
    if (const auto core = BuiltIn::Get<TextAsset>(CoreFile(language)))
        AddTexts(texts, core->bytes, false);
    else
        Log::Error("Cannot find \"{}\"!", CoreFile(language));
}

void LoadFromPersistFile(Localization::Texts& texts, const std::string& fileName)
{
    Log::Info("loading language file:{}", fileName);
    if (const auto file = Files::Read(Files::DataFolder() / fileName))
        AddTexts(texts, *file, true);
    else
        Log::Error("{} can't be read", fileName);
}

// Strings are taken out first because dump would put them in quotes. Whole numbers and booleans
// keep their JSON form, such as "12" or "true"; null becomes empty.
std::string ParameterText(const json& value)
{
    if (value.is_string()) return value.get<std::string>();
    if (value.is_number_float()) return fmt::format("{}", value.get<double>());
    return value.is_null() ? "" : value.dump();
}

std::string Ordinal(int32_t number)
{
    static constexpr const char* sufixes[] = {"th", "st", "nd", "rd", "th", "th", "th", "th", "th", "th"};
    const int32_t end = std::abs(number % 100);
    // The last two digits decide, because 11, 12 and 13 take "th": 112 leaves 12 and gives
    // "112th", 122 leaves 22 and gives "122nd". Without abs a negative number would index before
    // the table.
    return fmt::format("{}{}", number, end >= 11 && end <= 13 ? "th" : sufixes[end % 10]);
}

// These two texts tell a place in a ranking: "#3" becomes "3rd".
void MergeOrdinal(const std::string& mainKey, const std::string& first, std::string& text)
{
    if (mainKey != "##message_msg_m_di2" && mainKey != "##message_msg_m_di3") return;
    int32_t number = 0;
    const auto [end, failure] = std::from_chars(first.data(), first.data() + first.size(), number);
    // The whole parameter must be a number. from_chars stops at the first other character, so "3a"
    // reads as 3 but leaves end too early, and the text stays unchanged.
    if (failure == std::errc() && end == first.data() + first.size())
        ReplaceAll(text, fmt::format("#{}", number), Ordinal(number));
}

// In one pass: what a parameter says is never read as a placeholder itself. None when the text grows beyond all reason:
// it comes from anybody, and a text may ask for the same parameter again and again.
std::optional<std::string> Merge(const std::string& mainKey, const std::string& text,
                                 const std::vector<std::string>& parameters)
{
    constexpr size_t Longest = 64 << 10;
    if (parameters.empty()) return text;
    std::string merged;
    for (size_t from = 0; from < text.size();) {
        const size_t begin = std::min(text.find('{', from), text.size());
        merged.append(text, from, begin - from);
        // Longest is 65536 bytes. The check follows each stretch of plain text, so a parameter at
        // the very end may still go beyond it.
        if (merged.size() > Longest) return {};
        if (begin == text.size()) break;
        size_t index = 0;
        const char* const last = text.data() + text.size();
        const auto [end, failure] = std::from_chars(text.data() + begin + 1, last, index);
        // A place is a number right between braces that has a parameter. With two parameters "{1}"
        // is filled, while "{2}", "{}" and "{a}" give only their "{" and the scan goes on behind
        // it, so they stay as written.
        const bool isPlace = failure == std::errc() && end != last && *end == '}' && index < parameters.size();
        merged += isPlace ? engine::Isolate(parameters[index]) : "{";
        from = isPlace ? static_cast<size_t>(end + 1 - text.data()) : begin + 1;
    }
    MergeOrdinal(mainKey, parameters[0], merged);
    return merged;
}

}

Ref<Localization> Localization::Instance()
{
    static Ref<Localization> instance;
    return GameUtils::AddManager(instance);
}

void Localization::OnCreate()
{
    // Sets _curLanguage, which decides what the next call loads.
    InitLanguage();
    LoadCoreTranslate();
}

void Localization::InitLanguage()
{
    const Language device = LanguageOfDevice(Device::Language(), Device::Country());
    _curLanguage = static_cast<Language>(Preferences::GetInt("Translate", static_cast<int64_t>(device)));
    // Written back at once, so the device's language counts only at the first start; changing it
    // later doesn't change the game's.
    Preferences::SetInt("Translate", static_cast<int64_t>(_curLanguage));

    const auto isThere = [this](std::string_view kind) {
        return std::filesystem::exists(Files::DataFolder() / DownloadedFile(kind, _curLanguage));
    };
    // The stored version describes the downloaded files, so it is taken over only while both of
    // them exist for this language.
    if (isThere("client") && isThere("data")) _version = Preferences::GetText("LanguageConfigVersion");
}

Language Localization::CurLanguage()
{
    return Instance()->_curLanguage;
}

// Only notes the choice. The next Load sees that it differs from _cachedLanguage and replaces the
// texts.
void Localization::SetCurLanguage(Language language)
{
    Instance()->_curLanguage = language;
    Preferences::SetInt("Translate", static_cast<int64_t>(language));
}

const std::string& Localization::Version()
{
    return Instance()->_version;
}

bool Localization::IsReady()
{
    return Instance()->_isReady;
}

std::string Localization::Get(const std::string& key)
{
    if (!HasTexts(CurLanguage())) return key;
    std::string text;
    GetById(key, text);
    return text;
}

ui::Marked Localization::Rich(const std::string& key, std::initializer_list<ui::Argument> arguments)
{
    return ui::RichText::Format(Get(key), arguments);
}

bool Localization::GetById(const std::string& key, std::string& text)
{
    if (const std::string* found = Instance()->_strDic.Get(key)) {
        text = *found;
        return true;
    }
    // Some windows and tables take either.
    const bool isText = key.find('_') == key.npos &&
                        std::ranges::any_of(key, [](unsigned char each) { return each > 127 || std::islower(each); });
    // What has an underscore, or neither small letters nor bytes beyond ASCII, counts as a key: a
    // missing "ARMYTYPE_CITY" is reported, "Attack now" is not. Either way the caller gets the key
    // as its text, and only the result tells that nothing was found.
    if (!isText) Log::Once(LogLevel::Warning, "Localization key not found: '" + key + "'");
    text = key;
    return false;
}

// False when it is no text of the language.
bool Localization::Resolve(const std::string& received, std::string& text, bool isRich)
{
    const bool isKey = received.starts_with(Marker);
    if ((!isKey && !received.starts_with(ParametersMarker)) || !HasTexts(CurLanguage())) return false;
    const std::string rest = received.substr(2);
    return isKey ? GetById(rest, text) : Instance()->GetWithParams(rest, text, isRich);
}

std::string Localization::TryParse(const std::string& received)
{
    std::string text;
    // A failed lookup may leave the bare key or a half-resolved message in text, so the received
    // string is returned instead, marker included.
    return Resolve(received, text, false) ? text : received;
}

// The language's own texts keep their markup. What came from outside is escaped: parameters in
// GetWithParams, the whole string here if it doesn't resolve.
ui::Marked Localization::TryParseRich(const std::string& received)
{
    std::string text;
    return {Resolve(received, text, true) ? text : ui::RichText::Escape(received)};
}

// Unlike in TryParseRich, a string without the parameters marker is not escaped. Use it only where
// markup in such a string is meant to work.
ui::Marked Localization::TryParseOwn(const std::string& received)
{
    return received.starts_with(ParametersMarker) ? TryParseRich(received) : ui::Marked{TryParse(received)};
}

// False when it can't be resolved: chat partners and servers may send anything.
bool Localization::GetWithParams(const std::string& received, std::string& text, bool isRich) const
{
    // With exceptions turned off, broken JSON gives a discarded value, which is no object and so
    // ends at the next line.
    const json parsed = json::parse(received, nullptr, false);
    if (!parsed.is_object()) return false;
    const auto key = parsed.find("mainKey");
    const auto values = parsed.find("parameters");
    if (key == parsed.end() || !key->is_string() || values == parsed.end() || !values->is_array()) return false;
    const std::string mainKey = key->get<std::string>();
    // The size is checked first because substr throws when it starts beyond the end.
    if (mainKey.size() < Marker.size() || !GetById(mainKey.substr(Marker.size()), text)) return false;

    std::vector<std::string> parameters;
    for (const json& value : *values) {
        // A nested message has to come as a string that begins with "@@", not as a JSON object.
        if (value.is_structured()) return false;
        parameters.push_back(ParameterText(value));
    }
    const auto asItIs = [&](const std::string& value) { return isRich ? ui::RichText::Escape(value) : value; };
    for (size_t i = 0; i < parameters.size(); ++i) {
        std::string& parameter = parameters[i];
        // A copy, because the lookups below write into parameter while they still read this.
        const std::string rest = parameter.substr(std::min<size_t>(2, parameter.size()));
        if (parameter.starts_with(ParametersMarker)) {
            if (!GetWithParams(rest, parameter, isRich)) return false;
        } else if (parameter.starts_with(Marker)) {
            if (!GetById(rest, parameter)) return false;
            // The last parameter hasn't had its turn yet, so it is still as received. If this one
            // reads as a city, that name replaces the whole text and nothing is merged.
            if (i + 1 < parameters.size() && NamesCity(parameter, parameters.back())) {
                text = asItIs(parameters.back());
                return true;
            }
        } else {
            parameter = asItIs(parameter);
        }
    }
    const auto merged = Merge(mainKey, text, parameters);
    if (merged) text = *merged;
    return merged.has_value();
}

// A city that has a name of its own is called by that alone.
bool Localization::NamesCity(const std::string& kind, const std::string& name) const
{
    // Without the switch, a name that begins with a marker doesn't count, since it would still
    // have to be looked up.
    if (_noOne || name.empty() || kind.find(Get("ARMYTYPE_CITY")) == kind.npos) return false;
    return GameUtils::Switch("localizationSwitch", false) ||
           (!name.starts_with(Marker) && !name.starts_with(ParametersMarker));
}

// Turns the short form of city names off for all callers, until it is set back.
void Localization::SetTryParseConfigNoOne(bool noOne)
{
    Instance()->_noOne = noOne;
}

std::string Localization::GetErrMsg(int32_t code)
{
    const std::string key = fmt::format("err_description_{}", code);
    const std::string text = Get(key);
    // Get returns the key when there is no text, hence the comparison. Code 12 is looked up as
    // "err_description_12", then as "100012".
    return text.empty() || text == key ? Get(std::to_string(code + 100000)) : text;
}

std::string Localization::GetChineseValue(const std::string& text, std::string& key)
{
    key.clear();
    if (text.empty() || CurLanguage() == Language::cn) return text;
    // Searches backwards from the shown text through the whole dictionary. If several keys share
    // the text, the first one met is taken; without a match key stays empty.
    for (const auto& [each, shown] : Instance()->_strDic)
        if (shown == text) {
            key = each;
            break;
        }
    const std::string* chinese = Instance()->_chineseStrDic.Get(key);
    return chinese ? *chinese : "";
}

void Localization::LoadCoreTranslate()
{
    SetCulture(CultureOf(_curLanguage));
    LoadCore(_strDic, _curLanguage);
    // Not needed for cn, where GetChineseValue returns the text itself.
    if (_curLanguage != Language::cn) LoadCore(_chineseStrDic, Language::cn);
}

void Localization::LoadOtherFile()
{
    for (const std::string_view kind : {"client", "data"}) {
        LoadFromPersistFile(_strDic, DownloadedFile(kind, _curLanguage));
        if (_curLanguage != Language::cn) LoadFromPersistFile(_chineseStrDic, DownloadedFile(kind, Language::cn));
    }
}

// Core texts go first so that the downloaded ones can overwrite them.
void Localization::DoBeforeRelogin()
{
    Clear();
    LoadCoreTranslate();
    LoadOtherFile();
}

void Localization::Clear()
{
    _strDic.clear();
    _chineseStrDic.clear();
    // The maps' texts went with the dictionaries, so the maps must count as not loaded, or LoadMap
    // would skip them.
    _loadedMaps.clear();
    _loadedChineseMaps.clear();
}

Routine Localization::Load(std::string version)
{
    _isReady = false;
    if (_curLanguage == Language::debug) {
        Clear();
        co_return;
    }
    // With the same language and version the texts in memory are kept, and no file is read again.
    if (_curLanguage != _cachedLanguage || _version != version) {
        DoBeforeRelogin();
        _cachedLanguage = _curLanguage;
        _version = version;
        Preferences::SetText("LanguageConfigVersion", version);
    }
    Log::Info("load language data ok!");
    // Set before the wait, so IsReady turns true a frame before this routine ends.
    _isReady = true;
    co_await NextFrame();
}

void Localization::SetAllMapVersion(MapUrls urls)
{
    _allMapUrl = std::move(urls);
    _hasReceiveAllMapVersion = true;
}

bool Localization::IsMapLoaded(const Battlefield& battlefield) const
{
    return _loadedMaps.contains(battlefield.id);
}

std::shared_ptr<MapLocalization> Localization::MapTexts(const Battlefield& battlefield) const
{
    const auto* url = _allMapUrl.Get(battlefield.id);
    // LoadMap and LoadChineseMap take null as nothing to load; the map isn't marked as loaded and
    // can be asked for again.
    if (!url) {
        Log::Warning("Cannot find map url data, battle name = {}", battlefield.name());
        return nullptr;
    }
    return std::make_shared<MapLocalization>(MapLocalization::Source{
        battlefield.id, battlefield.name(), battlefield.mapFile(), (*url)->_url, (*url)->version});
}

// Not a coroutine itself: it reads the row now and passes on only the id and the source, so the
// reference needn't outlive the call.
Routine Localization::LoadMapLanguage(const Battlefield& battlefield)
{
    return LoadMap(battlefield.id, MapTexts(battlefield));
}

Routine Localization::LoadMap(int32_t battlefield, std::shared_ptr<MapLocalization> map)
{
    _error.clear();
    if (!map || _curLanguage == Language::debug || _loadedMaps.contains(battlefield)) co_return;
    co_await MapLocalization::Load(map, _curLanguage);
    // English stands in when the player's language fails. If that works, the map counts as loaded
    // and its own language isn't tried again until Clear.
    if (!map->error.empty()) {
        Log::Error("{}", map->error);
        co_await MapLocalization::Load(map, Language::en);
    }
    _error = map->error;
    if (_error.empty()) _loadedMaps.insert(battlefield);
    for (const auto& [key, text] : map->strDic)
        _strDic[key] = text;
}

Routine Localization::LoadMapChineseLanguage(const Battlefield& battlefield)
{
    return LoadChineseMap(battlefield.id, MapTexts(battlefield));
}

Routine Localization::LoadChineseMap(int32_t battlefield, std::shared_ptr<MapLocalization> map)
{
    if (!map || _curLanguage == Language::debug || _curLanguage == Language::cn) co_return;
    // Marked before the wait, so that a second call meanwhile returns at once; a failure takes the
    // mark back.
    if (!_loadedChineseMaps.insert(battlefield).second) co_return;
    co_await MapLocalization::Load(map, Language::cn);
    if (!map->error.empty()) _loadedChineseMaps.erase(battlefield);
    for (const auto& [key, text] : map->strDic)
        _chineseStrDic[key] = text;
}

void Localization::LoadMaps(std::vector<const Battlefield*> battlefields, std::function<void()> done)
{
    std::vector<int32_t> ids;
    for (const Battlefield* battlefield : battlefields)
        ids.push_back(battlefield->id);
    StartRoutine(LoadEach(std::move(ids), std::move(done)));
}

// A new config may take the place of the battlefields' rows meanwhile.
Routine Localization::LoadEach(std::vector<int32_t> battlefields, std::function<void()> done)
{
    for (const int32_t id : battlefields) {
        const Battlefield* battlefield = Config<TBattlefield>().Get(id);
        if (!battlefield || IsMapLoaded(*battlefield)) continue;
        // Another LoadEach is already loading this map: wait for it instead of loading twice.
        if (!_isLoadingMapSet.insert(id).second) {
            co_await Until([this, id] { return !_isLoadingMapSet.contains(id); });
            continue;
        }
        // Both are made before the first wait, while the row is surely there. They are two objects
        // because each load fills its own strDic, and the languages must not mix.
        const auto texts = MapTexts(*battlefield), chinese = MapTexts(*battlefield);
        co_await LoadMap(id, texts);
        StartRoutine(LoadChineseMap(id, chinese));
        // Done after a failure too, or those waiting above would never go on.
        _isLoadingMapSet.erase(id);
    }
    // Maps that failed don't hold this back, and Chinese texts may still be loading.
    if (done) done();
}
