/*
 * Loads the bundles of a version, either from the folder that came with the client or from the
 * server, and runs the scripts of the patch package. StartLoadAssetBundle resets the state,
 * settles the source in isLoadFromStreamAssets and starts LoadAllData, which reads the lists,
 * loads what they name and then turns to the patch. Each loaded bundle goes through Keep, which
 * records its version and hands it to the receiver. Bundles of units are only noted on the way and
 * wait for LoadTroopAssetBundle. Failures end in Fail, which halts the routine unless the bundles
 * are local.
 */
#include "client/core/loading/GameDataLoadManager.h"

#include "client/core/Archive.h"
#include "client/core/GameSwitches.h"
#include "client/core/ILoadingProgressBar.h"
#include "client/core/Manager.h"
#include "client/core/Shell.h"
#include "client/core/loading/ExpansionFile.h"
#include "client/core/loading/HotfixScripts.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/texts/Localization.h"
#include "engine/Log.h"
#include "engine/assets/Download.h"
#include "engine/device/Preferences.h"
#include "engine/files/Files.h"
#include "engine/text/SmallLetters.h"
#include "toolkit/design/Format.h"

#include <algorithm>
#include <charconv>
#include <filesystem>

namespace {

constexpr std::string_view PatchPackage = "补丁包";
constexpr std::string_view TroopPackage = "troop_";
constexpr std::string_view LocalScheme = "file://";

// What screens need before all bundles are there.
constexpr std::string_view InitPackages[] = {"图标2", "图标", "基础包", "补丁包", "动画"};

// Folders of a server and of the bundles that come with the client. That of the top one is named after the platform.
constexpr std::string_view FolderNames[] = {"hd", "", "Skein"};

std::string NameOfManifest(std::string_view folder)
{
    return std::string(folder.empty() ? "Android" : folder);
}

// "KEY;VALUE" in each line.
template <class Receive>
void ReadPairs(std::string_view lines, Receive receive)
{
    // The text "a;1\r\nb;2" gives the pairs a, 1 and b, 2. The last line may lack its line break,
    // so the step forward is cut to what is left. A line with no semicolon or with more than one
    // is skipped without a word.
    while (!lines.empty()) {
        std::string_view line = lines.substr(0, lines.find('\n'));
        lines.remove_prefix(std::min(lines.size(), line.size() + 1));
        if (line.ends_with('\r')) line.remove_suffix(1);
        const size_t middle = line.find(';');
        if (middle != line.npos && line.find(';', middle + 1) == line.npos)
            receive(line.substr(0, middle), line.substr(middle + 1));
    }
}

bool SwitchOf(const std::string& bundle, std::string& value)
{
    return GameUtils::TryGetValueInGameJson(bundle, value) ||
           GameUtils::TryGetValueInGameJson(AssetBundleData::SwitchNumber(bundle), value);
}

// Whether this version was the last one that the client loaded.
bool IsLoaded(const AssetBundleData& data)
{
    return Preferences::GetText(data.packageName) == data.hash.Text();
}

std::string TroopName(const std::string& unit)
{
    return std::string(TroopPackage) + SmallLetters(unit);
}

}

GameDataLoadManager::GameDataLoadManager() = default;
GameDataLoadManager::~GameDataLoadManager() = default;

Ref<GameDataLoadManager> GameDataLoadManager::Instance()
{
    static Ref<GameDataLoadManager> instance;
    return GameUtils::AddManager(instance);
}

void GameDataLoadManager::OnCreate()
{
    ResourceLoader::Clearing().Add(this, &GameDataLoadManager::Clear);
}

// What is on its way would be added to bundles that are gone.
void GameDataLoadManager::Clear()
{
    // The routines stop first, so that none of them can write into _loadTroops after it has been
    // emptied.
    StopRoutines();
    _loadTroops.clear();
}

bool GameDataLoadManager::IsReady()
{
    return Instance()->_isReady;
}

void GameDataLoadManager::StartLoadAssetBundle(Source source, Receiver loadCallback)
{
    Clear();
    this->_source = std::move(source);
    _loadCallback = std::move(loadCallback);
    _isReady = false;
    // Starts at 1, not 0, because ShowProgress divides by it even when no list of sizes could be
    // read.
    _totalSize = 1;
    _curSize = 0;
    _netBundles.clear();
    _troopBundles.clear();
    _patchData = {};
    if (!ExpansionFile::Folder.empty())
        this->_source.streamFolder = ExpansionFile::UnZipObb(ExpansionFile::Folder).value_or("").string();
    // The first start of a version begins with the bundles that came with the client: only what has changed since is
    // then downloaded.
    const std::string version = std::to_string(this->_source.assetBundleVersion);
    // Settled once for the whole run: Root, AddressOf, AddListed and Fail all follow it, so it
    // must be set before LoadAllData starts. Once MarkStreamingCached has stored the version, the
    // last condition fails and the next start uses the server.
    isLoadFromStreamAssets = !this->_source.streamFolder.empty() &&
                             std::filesystem::exists(this->_source.streamFolder + "/Android") &&
                             Preferences::GetText("StreamingAssetVersion") != version;
    StartRoutine(LoadAllData());
}

Routine GameDataLoadManager::LoadAllData()
{
    ResourceLoader::Steps().Raise(LoadingStep::StartLoadAssetBundle);
    co_await LoadLists();
    // Read before the new version is stored below; afterwards the two would be equal and no
    // version would ever look new.
    const int64_t storedVersion = Preferences::GetInt("AssetBundleVersion");
    const bool isNewVersion = storedVersion != _source.assetBundleVersion;
    Shell::Current().ProgressBar().Begin(100);
    co_await LoadListed(false);
    co_await LoadListed(true);
    Preferences::SetInt("AssetBundleVersion", _source.assetBundleVersion);
    if (isLoadFromStreamAssets) MarkStreamingCached();
    // The patch is left out in the run that first meets a version. It comes with the next start,
    // when the stored version matches.
    if (!isNewVersion) co_await LoadPatchPackage();
    // After a first run from local bundles the player gets the update box instead of the end step,
    // and IsReady stays false. The local version has been marked by now, so another start compares
    // everything with the server's lists.
    if (isLoadFromStreamAssets && isNewVersion) {
        ResourceLoader::Instance()->ShowUpdateBundleBox();
        co_return;
    }
    ResourceLoader::Steps().Raise(LoadingStep::EndLoadAssetBundle);
    _isReady = true;
}

void GameDataLoadManager::MarkStreamingCached() const
{
    Preferences::SetText("StreamingAssetVersion", std::to_string(_source.assetBundleVersion));
}

std::string GameDataLoadManager::Root() const
{
    return isLoadFromStreamAssets ? std::string(LocalScheme) + _source.streamFolder : _source.assetUrl;
}

// The lists of sizes and of versions of each folder, all asked for at once.
Routine GameDataLoadManager::LoadLists()
{
    std::vector<std::shared_ptr<Download>> sizes;
    for (const std::string_view folder : FolderNames)
        if (isLoadFromStreamAssets)
            ReadSizes(Files::Read(fmt::format("{}/{}/PackageSize.txt", _source.streamFolder, folder)).value_or(""));
        else
            sizes.push_back(Download::Get(fmt::format("{}/{}/PackageSize.txt", _source.assetUrl, folder)));

    // It tells the current versions: an older one is of no use.
    const uint32_t version = static_cast<uint32_t>(_source.assetBundleVersion);
    // The lists have no hash of their own, so one is made from the version: 7 becomes {7, 7, 7,
    // 7}. It is the same for every list of a version, which is why a cached copy has to be removed
    // before loading.
    const BundleHash hash{{version, version, version, version}};
    std::vector<std::pair<std::string, std::shared_ptr<BundleRequest>>> manifests;
    for (const std::string_view folder : FolderNames) {
        const std::string name = NameOfManifest(folder);
        Bundles::Remove(name, hash);
        const std::string address =
            folder.empty() ? Root() + "/" + name : fmt::format("{}/{}/{}", Root(), folder, name);
        manifests.emplace_back(address, Bundles::Load(address, hash));
    }

    // The sizes must be complete before a manifest is read, because AddListed looks them up just
    // once. A list of sizes that fails is passed over: its bundles count as 0 bytes, which affects
    // only the progress bar and the force clear.
    for (const auto& list : sizes) {
        co_await list;
        if (list->Error().empty()) ReadSizes(list->Body());
    }
    // It goes through the names in the lists of sizes, so it has to wait for them, and it must run
    // before LoadListed asks for bundles that it may remove.
    if (!isLoadFromStreamAssets) ApplyForceClear();
    for (size_t i = 0; i < manifests.size(); ++i) {
        const auto& [address, request] = manifests[i];
        co_await request;
        if (!request->Error().empty()) {
            co_await Fail(address, request->Error());
            // Reached only with local bundles, where Fail returns. The run then goes on without
            // this folder.
            continue;
        }
        const auto list = request->Result()->Get<TextAsset>("AssetBundleManifest");
        request->Result()->Unload();
        // Dropped from the cache again right after use, under the plain name without the address.
        Bundles::Remove(NameOfManifest(FolderNames[i]), hash);
        if (list)
            ReadManifest(std::string(FolderNames[i]), list->bytes);
        else
            co_await Fail(address, "the list of bundles is damaged, ");
    }
}

void GameDataLoadManager::ReadSizes(const std::string& list)
{
    ReadPairs(list, [this](std::string_view name, std::string_view number) {
        uint64_t size = 0;
        const auto [end, failure] = std::from_chars(number.data(), number.data() + number.size(), size);
        // The whole text has to be a number: "12x" stops at the x and is ignored. Bundles of units
        // are left out, as their bytes don't belong to the total of the start.
        const bool isNumber = failure == std::errc() && end == number.data() + number.size();
        if (isNumber && !name.starts_with(TroopPackage)) _assetBundleSize[std::string(name)] = size;
    });
}

// The servers can have clients fetch single bundles anew. A client does so once for each value of the switch.
void GameDataLoadManager::ApplyForceClear() const
{
    std::string value;
    if (!GameUtils::TryGetValueInGameJson("forceClear", value) || value == Preferences::GetText("forceClear")) return;
    // Stored before the bundles are removed, so the same value does nothing at the next start.
    Preferences::SetText("forceClear", value);
    for (const auto& [name, size] : _assetBundleSize)
        if (value.find(name) != value.npos || value.find(AssetBundleData::SwitchNumber(name)) != value.npos)
            Bundles::RemoveAll(name);
}

void GameDataLoadManager::ReadManifest(const std::string& folder, const std::string& list)
{
    ReadPairs(list, [&](std::string_view name, std::string_view text) {
        if (const auto hash = BundleHash::FromText(text))
            AddListed(folder, std::string(name), *hash);
        else
            Log::Error("{} has no version: {}", name, text);
    });
}

// Sorts a bundle into one of three places: units into _troopBundles, the patch package into
// _patchData, the rest into _netBundles. Units return before the total grows, while the patch adds
// its size although it is loaded separately.
void GameDataLoadManager::AddListed(const std::string& folder, const std::string& name, const BundleHash& hash)
{
    AssetBundleData data;
    data.packageName = folder.empty() ? name : folder + "/" + name;
    data.hash = hash;
    data.isDownLoad = !isLoadFromStreamAssets && !IsLoaded(data);
    if (name.starts_with(TroopPackage)) {
        _troopBundles.push_back(std::move(data));
        return;
    }
    const auto size = _assetBundleSize.find(name);
    if (size != _assetBundleSize.end()) data.size = size->second;
    _totalSize += data.size;
    if (name == PatchPackage) {
        _patchData = std::move(data);
        return;
    }
    std::string wanted;
    if (!isLoadFromStreamAssets && SwitchOf(name, wanted)) {
        // A switch can pin a bundle to another version than the manifest's. An unreadable value
        // leaves the manifest's in place. The hash has changed by then, so isDownLoad must be
        // worked out again. Local bundles skip this, since only the version that came along is
        // there.
        data.hash = BundleHash::FromText(wanted).value_or(hash);
        data.isDownLoad = !IsLoaded(data);
    }
    _netBundles.push_back(std::move(data));
}

// What is on the device comes first, so that screens can be shown while the rest arrives.
Routine GameDataLoadManager::LoadListed(bool isDownLoad)
{
    // Every request is started before the first one is awaited, so they run side by side. They are
    // finished in the order of the lists, however, and the receiver gets its bundles in that order
    // too.
    std::vector<std::pair<AssetBundleData, std::shared_ptr<BundleRequest>>> requests;
    for (const AssetBundleData& data : _netBundles)
        if (data.isDownLoad == isDownLoad) requests.emplace_back(data, Request(data));
    for (const auto& [data, request] : requests)
        co_await Finish(data, request);
}

// Some packages can't hold files with Chinese names. What came with the client is then called by its version, also in
// the cache.
std::string GameDataLoadManager::AddressOf(const AssetBundleData& data) const
{
    const std::string version = data.hash.Text();
    // Keeps the slash: "Skein/基础包" without its bare name leaves "Skein/", to which either the
    // version or the name is added. A bundle of the top folder leaves nothing.
    const std::string folder = data.packageName.substr(0, data.packageName.size() - data.BareName().size());
    const bool isRenamed = isLoadFromStreamAssets
                               ? std::filesystem::exists(_source.streamFolder + "/" + folder + version)
                               : Bundles::IsCached(version, data.hash);
    return Root() + "/" + (isRenamed ? folder + version : data.packageName);
}

std::shared_ptr<BundleRequest> GameDataLoadManager::Request(const AssetBundleData& data) const
{
    return Bundles::Load(AddressOf(data), data.hash);
}

// Takes the bundle's data by value, because the routine runs on over many frames and a caller's
// reference, such as the one given to Reload, may be gone by then.
Routine GameDataLoadManager::Finish(AssetBundleData data, std::shared_ptr<BundleRequest> request)
{
    while (!request->IsDone()) {
        ShowProgress(data, request->Received());
        co_await NextFrame();
    }
    if (request->Error().empty())
        Keep(data, request->Result());
    else
        co_await Fail(Root() + "/" + data.packageName, request->Error());
}

void GameDataLoadManager::ShowProgress(const AssetBundleData& data, int64_t received) const
{
    // With 1000 bytes listed the total is 1001; 250 bytes done and 150 received give 400 / 1001,
    // shown as 39.96%. Bundles of unknown size can push the sum past the total, hence the upper
    // limit. The lower one shows 5% from the start.
    const float there = static_cast<float>(_curSize + static_cast<uint64_t>(received)) / static_cast<float>(_totalSize);
    const float shown = std::clamp(there, 0.05f, 1.0f);
    auto& bar = Shell::Current().ProgressBar();
    bar.Label(ui::Format(
        "{0} {1:F2}%",
        {Localization::Get(data.isDownLoad ? "ResourceLoader_UpdatingCfg" : "ResourceLoader_Loading"), shown * 100}));
    bar.SetPercentLimit(shown);
}

void GameDataLoadManager::Keep(AssetBundleData& data, const std::shared_ptr<Bundle>& bundle)
{
    // From here on IsLoaded holds for this version, so the next start counts the bundle among
    // those that need no update.
    Preferences::SetText(data.packageName, data.hash.Text());
    _curSize += data.size;
    for (const std::string& file : bundle->Files())
        data.assetsName.push_back(file.substr(file.rfind('/') + 1));
    if (_loadCallback) _loadCallback(bundle, data);

    const std::string name = data.BareName();
    // Opened as each one arrives, not at the end of the run, so that early screens can already use
    // it.
    if (std::ranges::count(InitPackages, name)) Shell::Current().LoadPackage(name);
    Bundles::RemoveOthers(name, data.hash);
}

// The road stands still here until the player tries again. Bundles that came with the client may be missing: the next
// start takes them from the server.
Routine GameDataLoadManager::Fail(std::string address, std::string error)
{
    MarkStreamingCached();
    // Callers have to allow for both ways: with local bundles the code after their co_await runs,
    // otherwise it is never reached. The wait below has no end of its own and is cut off only when
    // Clear stops the routines.
    if (isLoadFromStreamAssets) co_return;
    const std::string text = error + "url = " + address;
    Log::Error("{}", text);
    ResourceLoader::Instance()->ShowAssetDownLoadError(text);
    co_await Until([] { return false; });
}

void GameDataLoadManager::Reload(const AssetBundleData& data)
{
    // Takes the same way as a bundle of the start, so the receiver is called again with the new
    // bundle.
    StartRoutine(Finish(data, Request(data)));
}

Routine GameDataLoadManager::LoadPatchPackage()
{
    std::string text;
    if (_source.assetPatchUrl.empty() || _patchData.packageName.empty()) co_return;
    if (!GameUtils::TryGetValueInGameJson("PatchHash", text)) co_return;
    const auto hash = BundleHash::FromText(text);
    if (!hash) {
        Log::Error("PatchHash is no version: {}", text);
        co_return;
    }
    ResourceLoader::Steps().Raise(LoadingStep::StartDownLoadUpdateAssetBundle);
    AssetBundleData data = _patchData;
    // The version comes from the switch, not from the manifest, so the patch can change while the
    // lists stay the same. The copy keeps _patchData as it was listed.
    data.hash = *hash;
    data.isDownLoad = !IsLoaded(data);
    const std::string address = fmt::format("{}/Skein/{}", _source.assetPatchUrl, PatchPackage);
    const auto request = Bundles::Load(address, data.hash);
    while (!request->IsDone()) {
        ShowProgress(data, request->Received());
        co_await NextFrame();
    }
    if (!request->Error().empty()) co_await Fail(address, request->Error());
    // Checked on its own because Fail returns when the bundles are local, and there may be no
    // result then.
    if (request->Result()) {
        Keep(data, request->Result());
        RunHotfix(*request->Result(), data.hash);
    }
    ResourceLoader::Steps().Raise(LoadingStep::EndDownLoadUpdateAssetBundle);
}

// The gateway names the package by its digest: a package that holds anything else runs nothing.
void GameDataLoadManager::RunHotfix(Bundle& patch, const BundleHash& expected)
{
    // The digest is taken from the cached bytes, since the loaded bundle no longer gives its raw
    // file. A package that isn't in the cache therefore runs nothing either.
    const auto bytes = Bundles::ReadCached(PatchPackage, expected);
    if (!bytes || Utils::MD5Hash(*bytes) != expected.Text()) {
        Log::Error("The patch package is not the one that the gateway named: its scripts don't run.");
        return;
    }
    std::string names;
    if (!GameUtils::TryGetValueInGameJson("Hotfix", names)) return;
    // The added semicolon closes the last name: "a;b" becomes "a;b;", runs a, is cut to "b;", runs
    // b and is empty. An empty name ends the loop, so "a;;b" runs only a. A name that the package
    // doesn't hold is skipped.
    for (names += ';'; !names.empty(); names.erase(0, names.find(';') + 1)) {
        const std::string name = names.substr(0, names.find(';'));
        if (name.empty()) return Log::Error("Hotfix names a script without a name");
        if (const auto script = patch.Get<TextAsset>(name)) LoadLuaEvent(script->bytes);
    }
}

void GameDataLoadManager::LoadLuaEvent(const std::string& script)
{
    if (script.empty()) return;
    try {
        // Made for the first script and kept, so later scripts see the globals and replacements of
        // earlier ones. If making it throws, it stays null and the next script tries again.
        if (!_luaEnv) _luaEnv = std::make_unique<HotfixScripts>();
        _luaEnv->Run(script);
    } catch (const std::exception& failure) {
        Log::Error("{}", failure.what());
    }
}

// The match is on the end of the name, so the folder doesn't matter. Manifests are read in the
// order of FolderNames, and the first match wins: "hd" comes before the others. The pointer holds
// only until _troopBundles changes.
const AssetBundleData* GameDataLoadManager::FindTroop(const std::string& unit) const
{
    const std::string name = TroopName(unit);
    const auto found =
        std::ranges::find_if(_troopBundles, [&](const auto& data) { return data.packageName.ends_with(name); });
    return found == _troopBundles.end() ? nullptr : &*found;
}

bool GameDataLoadManager::IsDownLoadTroopAssetBundle(const std::string& unit) const
{
    const AssetBundleData* data = FindTroop(unit);
    return data && IsLoaded(*data);
}

std::shared_ptr<Prefab> GameDataLoadManager::LoadTroopAssetBundle(const std::string& unit, Progress progress)
{
    if (const auto known = _loadTroops.find(unit); known != _loadTroops.end()) return known->second;
    if (const AssetBundleData* data = FindTroop(unit)) {
        // Noted before the routine starts: further calls find the entry and return none instead of
        // starting a second request. Set afterwards, it could overwrite a model that was there at
        // once.
        _loadTroops[unit] = nullptr;
        StartRoutine(LoadTroop(*data, unit, std::move(progress)));
    }
    return nullptr;
}

Routine GameDataLoadManager::LoadTroop(AssetBundleData data, std::string unit, Progress progress)
{
    const auto request = Request(data);
    while (!request->IsDone()) {
        if (progress && request->Received() > 0) progress(request->Received());
        co_await NextFrame();
    }
    if (!request->Error().empty()) {
        // Must come before Fail, which may never return. Without the entry, the next call asks for
        // the bundle again.
        _loadTroops.erase(unit);
        co_await Fail(Root() + "/" + data.packageName, request->Error());
        co_return;
    }
    Preferences::SetText(data.packageName, data.hash.Text());
    _loadTroops[unit] = request->Result()->Get<Prefab>(unit);
}
