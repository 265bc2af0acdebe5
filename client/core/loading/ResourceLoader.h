#pragma once

#include "client/core/ConfigSets.h"
#include "client/core/loading/LoadedBundles.h"
#include "client/core/loading/LoadingStep.h"
#include "client/core/network/ErrorReport.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"
#include "protocol/messages/lobby/login.h"

#include <functional>
#include <memory>
#include <string>

class ILoadingProgressBar;
namespace qv {
struct Battlefield;
struct MapDataSet;
}

// Brings texts, config tables and bundles up to date, and a battlefield's map before a battle. Whatever fails ends in a
// box whose button tries again.
class ResourceLoader : public Component {
public:
    static Ref<ResourceLoader> Instance();

    // The whole road, from the lobby's answer where the data are.
    static void LoadConfigAndBundles(const Shared<DataURLRep::Data>& urls);
    // The road has come to its end.
    static bool IsReady();
    static void SetIsReady(bool ready);
    static Signal<LoadingStep>& Steps();

    static const ::ConfigSets* ConfigSets() { return ::ConfigSets::Current(); }

    // Where the bundles are: the gateway's address, else that of the client's own settings.
    static void InitAssetRoot(const std::string& gatewayUrl);
    static const std::string& AssetRoot() { return _urlAssetroot; }
    // The folder of the bundles that the client brings along, for its first start. Empty when it brings none.
    static std::string StreamFolder;

    // Assets of the bundles. With rich pictures the "_hd" one comes first. None when it is missing; without its bundle
    // it may stand in any other.
    template <class T>
    static std::shared_ptr<T> LoadFromKernelBundle(const std::string& bundleName, const std::string& assetName)
    {
        const auto bundle = assetName.empty() ? nullptr : FindKernelBundle(bundleName);
        return bundle ? bundle->template Get<T>(assetName) : GetSharedBattleAsset<T>(assetName);
    }
    template <class T>
    static std::shared_ptr<T> GetSharedBattleAsset(const std::string& assetName)
    {
        const auto bundle = FindBundleOf(assetName);
        return bundle ? bundle->template Get<T>(assetName) : nullptr;
    }
    // Of a UI package.
    static std::shared_ptr<Bundle> TryGetAssetBundle(const std::string& package);
    void ReloadAssetBundle(const std::string& package);
    void AddBundle(const std::shared_ptr<Bundle>& bundle, const AssetBundleData& data);
    void ClearAllBundles();
    // Whoever keeps what came out of bundles drops it here.
    static Signal<>& Clearing();

    // The bundle download stands still until the player tries again, or has seen that there is something new.
    void ShowAssetDownLoadError(const std::string& error);
    void ShowUpdateBundleBox();

    // Everything that the client keeps on the device, except secrets and purchases that are not confirmed yet.
    static void ClearCache();

    // A battlefield's map and texts. The callback gets false when the map can't be had.
    using Loaded = std::function<void(bool)>;
    static void LoadBattleAssets(const std::string& urlPrefix, int32_t battlefield, Loaded callback);
    // For a replay: the map alone, or what went wrong.
    using MapLoaded = std::function<void(std::shared_ptr<MapDataSet> map, const std::string& error)>;
    static void LoadBattleMapAssets(const std::string& urlPrefix, int32_t battlefield, MapLoaded callback);
    // Of the battle that was loaded last.
    static std::shared_ptr<MapDataSet> MapData() { return Instance()->_mapData; }

    // What went wrong where: 1 start, 2 loading, 3 login, 4 battle connection, 5 battle start.
    static void SendErrorReport(int32_t type, const std::string& errMsg) { ::SendErrorReport(type, errMsg); }
    // Rich pictures. Decided at the first question, by the device, unless the player has chosen.
    static bool IsHD();
    static void SetIsHD(bool hd);

    // Set while the player is in a shop or a login outside the client: coming back is then no long pause.
    static bool IsForceNoPause;

protected:
    void OnCreate() override;
    void OnDestroy() override { ::ConfigSets::Clear(); } // the client starts anew

private:
    static std::shared_ptr<Bundle> FindKernelBundle(const std::string& bundleName);
    static std::shared_ptr<Bundle> FindBundleOf(const std::string& assetName);
    static ILoadingProgressBar& Bar();

    // The road, in its order.
    Routine ProcessLoadConfigAndBundles();
    Routine LoadLanguageData();
    Routine LoadConfig();
    Routine DownloadConfig(std::string serverVersion, std::string key);
    Routine LoadAllBundles();

    void LoadCachedConfig();
    void MoveToOtherHost();
    std::string UnpackLanguage(const std::string& archive, const std::string& version) const;
    std::string UnpackConfig(const std::string& archive, const std::string& version, ::ConfigSets& set) const;
    Routine ShowLoadBundleErrorBox(std::string error);
    void Restart();

    struct MapLoad;
    using Load = std::shared_ptr<MapLoad>;
    Routine ProcessLoadBattleAssets(Load load, Loaded callback);
    Routine LoadMapDataInner(Load load, MapLoaded callback);
    Routine LoadMapData(Load load);
    Routine DownloadMap(Load load, std::string mapFile);

    void OnPaused(bool paused);

    static std::string _urlAssetroot;
    static std::string _assetVerInUrl;
    static std::string _urlBundleRoot;
    static std::string _urlPatchBundleRoot;

    Shared<DataURLRep::Data> _lastDataUrl;
    bool _useNewCdnAdress = false;

    LoadedBundles _allBundles;

    std::shared_ptr<MapDataSet> _mapData;
    int64_t _lastPauseTime = 0; // as Clock::Elapsed; 0 before the first pause
};
