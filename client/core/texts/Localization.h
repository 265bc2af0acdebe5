#pragma once

#include "client/core/texts/Language.h"
#include "client/names.h"
#include "engine/object/Component.h"
#include "protocol/codec/Map.h"
#include "toolkit/design/Format.h"

#include <memory>
#include <set>
#include <string>
#include <vector>

class MapLocalization;
namespace qv {
struct Battlefield;
struct MapUrl;
}

// Every text that a player sees. A text has a key, which the table of the current language resolves:
//
//     GCountText->SetText(Localization::Get("FRIEND_COUNT"));
//
// The servers and the config tables send "##KEY", or "@@" with a key and its parameters. Their name() gives the text.
class Localization : public Component {
public:
    using Texts = Map<std::string, std::string>;

    static Ref<Localization> Instance();

    static Language CurLanguage();
    // Kept on the device. The texts follow with DoBeforeRelogin and the next login.
    static void SetCurLanguage(Language language);

    // The key itself when it has no text.
    static std::string Get(const std::string& key);
    // For a rich text: marks take effect in the language's own text, not in what is filled in.
    static ui::Marked Rich(const std::string& key, std::initializer_list<ui::Argument> arguments = {});
    static bool GetById(const std::string& key, std::string& text);
    // A text as it was received, as it is shown.
    static std::string TryParse(const std::string& received);
    static ui::Marked TryParseRich(const std::string& received);
    // The same for what the game itself has written, whose marks take effect without a key too.
    static ui::Marked TryParseOwn(const std::string& received);
    // Of a server's result code.
    static std::string GetErrMsg(int32_t code);
    // The Chinese text with the key of a text that is shown, for reports that are told in one language.
    static std::string GetChineseValue(const std::string& text, std::string& key);
    // A text that names a city gives the city's own name instead, but not while this is set.
    static void SetTryParseConfigNoOne(bool noOne);

    // Of the texts that were downloaded; empty when there are none.
    static const std::string& Version();
    static bool IsReady();
    // Reads the downloaded files when they are new or the language has changed.
    Routine Load(std::string version);
    void DoBeforeRelogin();

    // The texts of single battlefields: where they are, and the texts themselves.
    using MapUrls = Map<int32_t, Shared<MapUrl>>; // by battlefield
    void SetAllMapVersion(MapUrls urls);
    const MapUrls& AllMapUrl() const { return _allMapUrl; }
    bool HasReceiveAllMapVersion() const { return _hasReceiveAllMapVersion; }
    Routine LoadMapLanguage(const Battlefield& battlefield);
    Routine LoadMapChineseLanguage(const Battlefield& battlefield);
    void LoadMaps(std::vector<const Battlefield*> battlefields, std::function<void()> done);
    bool IsMapLoaded(const Battlefield& battlefield) const;
    // What went wrong with the last LoadMapLanguage, as a text; empty after success.
    const std::string& Error() const { return _error; }

protected:
    void OnCreate() override;

private:
    static bool Resolve(const std::string& received, std::string& text, bool isRich);
    bool GetWithParams(const std::string& received, std::string& text, bool isRich) const;
    bool NamesCity(const std::string& kind, const std::string& name) const;

    void InitLanguage();
    void LoadCoreTranslate();
    void LoadOtherFile();
    void Clear();
    std::shared_ptr<MapLocalization> MapTexts(const Battlefield& battlefield) const;
    Routine LoadMap(int32_t battlefield, std::shared_ptr<MapLocalization> map);
    Routine LoadChineseMap(int32_t battlefield, std::shared_ptr<MapLocalization> map);
    Routine LoadEach(std::vector<int32_t> battlefields, std::function<void()> done);

    Language _curLanguage = Language::none;
    Language _cachedLanguage = Language::none;
    std::string _version;
    bool _isReady = false;
    bool _noOne = false;
    Texts _strDic;
    Texts _chineseStrDic;

    MapUrls _allMapUrl;
    bool _hasReceiveAllMapVersion = false;
    std::set<int32_t> _loadedMaps;
    std::set<int32_t> _loadedChineseMaps;
    std::set<int32_t> _isLoadingMapSet;
    std::string _error;
};
