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

// A load on its way. It ends with a map, or with what went wrong.
struct ResourceLoader::MapLoad {
    // The prefix and the battlefield come first because both loaders build a MapLoad from these
    // two values alone; the map and the error then start out empty.
    std::string urlPrefix;
    int32_t battlefield;
    std::shared_ptr<MapDataSet> map{};
    std::string error{};
};

// The load is shared because the routine runs on after this call has returned, and the retry in
// ProcessLoadBattleAssets reads its prefix and battlefield again. The outcome comes only through
// the callback.
void ResourceLoader::LoadBattleAssets(const std::string& urlPrefix, int32_t battlefield, Loaded callback)
{
    const auto load = std::make_shared<MapLoad>(urlPrefix, battlefield);
    Instance()->StartRoutine(Instance()->ProcessLoadBattleAssets(load, std::move(callback)));
}

// Fetches the map alone: no texts are loaded and _mapData stays as it was. The map goes to the
// callback instead.
void ResourceLoader::LoadBattleMapAssets(const std::string& urlPrefix, int32_t battlefield, MapLoaded callback)
{
    const auto load = std::make_shared<MapLoad>(urlPrefix, battlefield);
    Instance()->StartRoutine(Instance()->LoadMapDataInner(load, std::move(callback)));
}

// The map comes first, then the texts, and _mapData is replaced only when both are there, so a
// failed load leaves the earlier map in place.
Routine ResourceLoader::ProcessLoadBattleAssets(Load load, Loaded callback)
{
    Bar().ShowProgress();
    // DownloadMap starts from the same 0.05, so the bar does not fall back when a download begins.
    Bar().SetPercentLimit(0.05f);
    co_await LoadMapData(load);
    if (!load->map) {
        SendErrorReport(2, load->error);
        // The callback hears of the failure only when the player has answered the box, and the bar
        // stays up until then.
        Shell::Current().ShowMessageBox(Localization::Get("ERROR"), load->error, Localization::Get("CONNECTING_AGAIN"),
                                        [callback] {
                                            Bar().HideProgress();
                                            callback(false);
                                        });
        co_return;
    }

    // No check for null is needed here: LoadMapData sets a map only after it has found this row.
    const Battlefield& battlefield = *Config<TBattlefield>().Get(load->battlefield);
    const auto texts = Localization::Instance();
    Bar().Label(Localization::Get("ResourceLoader_Download_Map_Language"));
    co_await texts->LoadMapLanguage(battlefield);
    texts->StartRoutine(texts->LoadMapChineseLanguage(battlefield));
    if (!texts->Error().empty()) {
        // A failure of the texts starts the whole load again with the same callback, so this pass
        // ends without calling it.
        Shell::Current().ShowMessageBox(
            Localization::Get("ERROR"), texts->Error(), Localization::Get("CONNECTING_AGAIN"),
            [load, callback] { LoadBattleAssets(load->urlPrefix, load->battlefield, callback); });
        co_return;
    }
    _mapData = load->map;
    Bar().SetPercentLimit(1);
    Bar().Label(Localization::Get("ResourceLoader_ResOk"));
    // Leaves the last label on screen for a moment before the bar goes.
    co_await Seconds(0.3);
    Bar().HideProgress();
    callback(true);
}

// The callback is called once on either path, and a null map tells it to read the error.
Routine ResourceLoader::LoadMapDataInner(Load load, MapLoaded callback)
{
    co_await LoadMapData(load);
    if (!load->map) SendErrorReport(2, load->error);
    callback(load->map, load->error);
}

// Leaves either a map or an error in the load. A cached map is taken only when its version equals
// the server's; otherwise the archive is downloaded.
Routine ResourceLoader::LoadMapData(Load load)
{
    const Battlefield* battlefield = Config<TBattlefield>().Get(load->battlefield);
    if (!battlefield) {
        load->error = Localization::Get("ResourceLoader_Battle_Not_Exist");
        // The text carries {0} where the number belongs, so battlefield 12 shows up as 12 in the
        // message.
        ReplaceAll(load->error, "{0}", std::to_string(load->battlefield));
        co_return;
    }
    Bar().Label(Localization::Get("ResourceLoader_Check_Map"));
    const std::string version = MapFiles::GetMapVersion(load->urlPrefix);
    // Without a version to compare with, even a map in the cache is not used.
    if (version.empty()) {
        load->error = Localization::Get("ResourceLoader_Map_Version_File_Not_Exist");
        co_return;
    }
    auto cached = MapFiles::LoadCachedMap(load->urlPrefix, battlefield->mapFile());
    // The versions are compared as text: 12 matches "12", but not "012" or "12" with a line break
    // after it.
    if (cached && std::to_string(cached->_version) == version) {
        Log::Info("Loading cached map ok");
        load->map = std::move(cached);
        co_return;
    }
    Log::Info("No cached map, downloading from server...");
    co_await DownloadMap(load, battlefield->mapFile());
}

// The file name is taken by value, so the routine has its own copy through all the frames it
// waits.
Routine ResourceLoader::DownloadMap(Load load, std::string mapFile)
{
    Bar().Begin(0);
    Steps().Raise(LoadingStep::BeginDownloadBattle);
    const std::string url = load->urlPrefix + mapFile + ".zip";
    const std::string label = Localization::Get("ResourceLoader_Download_Map");
    const auto archive = Download::Get(url);
    while (!archive->IsDone()) {
        // Progress below 5 percent is shown as 5. The number is cut to a whole one and the
        // decimals are fixed text: 0.237 gives "23.00%".
        const float there = std::max(archive->Progress(), 0.05f);
        Bar().Label(fmt::format("{} {}.00%", label, static_cast<int32_t>(there * 100)));
        Bar().SetPercentLimit(there);
        co_await NextFrame();
    }
    Log::Info("Downloading {} finish, error: {}", url, archive->Error());
    if (!archive->Error().empty()) {
        load->error = Localization::Get("ResourceLoader_Download_Map_Error");
        co_return;
    }
    // The map is filled in through the last argument, while the result only chooses between the
    // two error texts. The end step is raised only when a map came out.
    const bool isWhole = MapFiles::SaveCachedMap(archive->Body(), load->urlPrefix, mapFile, load->map);
    if (load->map)
        Steps().Raise(LoadingStep::EndDownloadBattle);
    else
        load->error =
            Localization::Get(isWhole ? "ResourceLoader_Bad_Cached_Map_Data" : "ResourceLoader_Unzip_Map_Error");
}
