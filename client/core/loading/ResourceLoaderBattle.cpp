// What a battle needs beyond the lobby: its map and its texts.
#include "client/core/ILoadingProgressBar.h"
#include "client/core/Shell.h"
#include "client/core/loading/MapFiles.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/texts/Localization.h"
#include "config/tables/battlefield.h"
#include "config/tables/map.h"
#include "engine/Log.h"
#include "engine/assets/Download.h"
#include "engine/text/ReplaceAll.h"

#include <algorithm>

void ResourceLoader::LoadBattleAssets(const std::string& urlPrefix, int32_t battlefield, Loaded callback)
{
    const auto loader = Instance();
    loader->_loadBattleCallback = std::move(callback);
    loader->StartRoutine(loader->ProcessLoadBattleAssets(urlPrefix, battlefield));
}

void ResourceLoader::LoadBattleMapAssets(const std::string& urlPrefix, int32_t battlefield, Loaded callback)
{
    const auto loader = Instance();
    loader->_loadBattleCallback = std::move(callback);
    loader->StartRoutine(loader->LoadMapDataInner(urlPrefix, battlefield));
}

Routine ResourceLoader::ProcessLoadBattleAssets(std::string urlPrefix, int32_t id)
{
    Bar().ShowProgress();
    const Battlefield* battlefield = Config<TBattlefield>().Get(id);
    if (!battlefield) co_await ShowLoadBattleErrorBox(MissingBattlefield(id));
    Bar().SetPercentLimit(0.05f);
    co_await LoadMapData(urlPrefix, battlefield->mapFile());

    const auto texts = Localization::Instance();
    Bar().Label(Localization::Get("ResourceLoader_Download_Map_Language"));
    co_await texts->LoadMapLanguage(*battlefield);
    texts->StartRoutine(texts->LoadMapChineseLanguage(*battlefield));
    if (!texts->Error().empty()) {
        Shell::Current().ShowMessageBox(
            Localization::Get("ERROR"), texts->Error(), Localization::Get("CONNECTING_AGAIN"),
            [urlPrefix, id] { LoadBattleAssets(urlPrefix, id, Instance()->_loadBattleCallback); },
            Localization::Get("SETTING_RETURN_LOBBY"), [self = Ref(this)] { self->EndBattleLoad(false); });
        co_return;
    }
    Bar().SetPercentLimit(1);
    Bar().Label(Localization::Get("ResourceLoader_ResOk"));
    co_await Seconds(0.3);
    EndBattleLoad(true);
}

Routine ResourceLoader::LoadMapDataInner(std::string urlPrefix, int32_t id)
{
    const Battlefield* battlefield = Config<TBattlefield>().Get(id);
    if (!battlefield) co_await ShowLoadBattleErrorBox(MissingBattlefield(id));
    co_await LoadMapData(urlPrefix, battlefield->mapFile());
    const Loaded callback = _loadBattleCallback;
    if (callback) callback(true);
}

Routine ResourceLoader::LoadMapData(std::string urlPrefix, std::string mapFile)
{
    Bar().Label(Localization::Get("ResourceLoader_Check_Map"));
    const std::string version = MapFiles::GetMapVersion(urlPrefix);
    if (version.empty())
        co_await ShowLoadBattleErrorBox(Localization::Get("ResourceLoader_Map_Version_File_Not_Exist"));
    auto cached = MapFiles::LoadCachedMap(urlPrefix, mapFile);
    if (cached && std::to_string(cached->_version) == version) {
        Log::Info("Loading cached map ok");
        mapData = std::move(cached);
        co_return;
    }
    Log::Info("No cached map, downloading from server...");
    co_await DownloadMap(urlPrefix, mapFile);
}

Routine ResourceLoader::DownloadMap(std::string urlPrefix, std::string mapFile)
{
    Bar().Begin(0);
    Steps().Raise(LoadingStep::BeginDownloadBattle);
    const std::string url = urlPrefix + mapFile + ".zip";
    const std::string label = Localization::Get("ResourceLoader_Download_Map");
    const auto archive = Download::Get(url);
    while (!archive->IsDone()) {
        const float there = std::max(archive->Progress(), 0.05f);
        Bar().Label(fmt::format("{} {}.00%", label, static_cast<int32_t>(there * 100)));
        Bar().SetPercentLimit(there);
        co_await NextFrame();
    }
    Log::Info("Downloading {} finish, error: {}", url, archive->Error());
    if (!archive->Error().empty())
        co_await ShowLoadBattleErrorBox(Localization::Get("ResourceLoader_Download_Map_Error"));

    std::shared_ptr<MapDataSet> map;
    if (!MapFiles::SaveCachedMap(archive->Body(), urlPrefix, mapFile, map))
        co_await ShowLoadBattleErrorBox(Localization::Get("ResourceLoader_Unzip_Map_Error"));
    if (!map) co_await ShowLoadBattleErrorBox(Localization::Get("ResourceLoader_Bad_Cached_Map_Data"));
    Steps().Raise(LoadingStep::EndDownloadBattle);
    mapData = std::move(map);
}

std::string ResourceLoader::MissingBattlefield(int32_t id)
{
    std::string text = Localization::Get("ResourceLoader_Battle_Not_Exist");
    ReplaceAll(text, "{0}", std::to_string(id));
    return text;
}

// The load ends here. The box's button tells whoever asked for it.
Routine ResourceLoader::ShowLoadBattleErrorBox(std::string error)
{
    SendErrorReport(2, error);
    Shell::Current().ShowMessageBox(Localization::Get("ERROR"), error.empty() ? "Unknown error occured." : error,
                                    Localization::Get("CONNECTING_AGAIN"),
                                    [self = Ref(this)] { self->EndBattleLoad(false); });
    co_await Until([] { return false; });
}

void ResourceLoader::EndBattleLoad(bool loaded)
{
    Bar().HideProgress();
    if (const Loaded callback = std::exchange(_loadBattleCallback, {})) callback(loaded);
}
