#pragma once

#include "client/core/AssetBundleData.h"
#include "client/core/ConfigSets.h"
#include "client/core/LoadingStep.h"
#include "engine/assets/Bundles.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "protocol/messages/lobby/login.h"

#include <functional>
#include <map>
#include <memory>
#include <string>

namespace qv {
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
    static Event<LoadingStep>& Steps();

    // The current config; an empty table before there is one.
    template <class Table>
    static const Table& GetConfig()
    {
        const ::ConfigSets* current = ConfigSets();
        return (current ? *current : NoConfig()).template GetConfig<Table>();
    }
    // None before it was first loaded.
    static const ::ConfigSets* ConfigSets();

    // Where the bundles are: the gateway's address, else that of the client's own settings.
    static void InitAssetRoot(const std::string& gatewayUrl);
    static const std::string& AssetRoot();

    // Assets of the bundles. With rich pictures the "_hd" one comes first. None when it is missing.
    template <class T>
    static std::shared_ptr<T> LoadFromKernelBundle(std::string bundleName, const std::string& assetName)
    {
        const auto bundle = assetName.empty() ? nullptr : FindKernelBundle(std::move(bundleName));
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
    static Event<>& Clearing();

    // All that the client keeps on the device, except secrets.
    static void ClearCache();

    // A battlefield's map and texts. The callback gets false when the player gave up.
    using Loaded = std::function<void(bool)>;
    static void LoadBattleAssets(const std::string& urlPrefix, int32_t battlefield, Loaded callback);
    // For a replay: the map alone.
    static void LoadBattleMapAssets(const std::string& urlPrefix, int32_t battlefield, Loaded callback);
    // The map that was loaded last.
    static const std::shared_ptr<MapDataSet>& MapData();

    // What went wrong where: 1 start, 2 loading, 3 login, 4 battle connection, 5 battle start.
    static void SendErrorReport(int32_t type, const std::string& errMsg);
    // Rich pictures. Decided at the first question, by the device, unless the player has chosen.
    static bool IsHD();
    static void SetIsHD(bool hd);

    // Set while the player is in a shop or a login outside the client: coming back is then no long pause.
    static bool IsForceNoPause;

protected:
    void OnCreate() override;

private:
    static const ::ConfigSets& NoConfig();
    static std::shared_ptr<Bundle> FindKernelBundle(std::string bundleName);
    static std::shared_ptr<Bundle> FindBundleOf(const std::string& assetName);

    Routine ProcessLoadConfigAndBundles();
    Routine LoadLanguageData();
    Routine LoadConfig();
    Routine DownloadConfig(std::string serverVersion);
    Routine LoadAllBundles();
    Routine ShowLoadBundleErrorBox(std::string error);
    void ShowAssetDownLoadError(const std::string& error);
    void ShowUpdateBundleBox();
    void Restart();
    void LoadCachedConfig();
    std::string UnpackLanguage(const std::string& archive, const std::string& version);
    std::string UnpackConfig(const std::string& archive, const std::string& version, ::ConfigSets& set);

    Routine ProcessLoadBattleAssets(std::string urlPrefix, int32_t battlefield);
    Routine LoadMapDataInner(std::string urlPrefix, int32_t battlefield);
    Routine LoadMapData(std::string urlPrefix, std::string mapFile);
    Routine ShowLoadBattleErrorBox(std::string error);
    void EndBattleLoad(bool loaded);

    void OnPause(bool paused);

    friend class GameDataLoadManager;

    Shared<DataURLRep::Data> _lastDataUrl;
    std::unique_ptr<::ConfigSets> _config;
    bool _isReady = false;
    bool _useNewCdnAdress = false;

    std::map<std::string, std::shared_ptr<Bundle>> _allBundles;
    std::map<std::string, AssetBundleData> _bundleData;
    std::map<std::string, std::shared_ptr<Bundle>> _assetsMap;

    Loaded _loadBattleCallback;
    std::shared_ptr<MapDataSet> mapData;
    std::string _errorReportUrl;
    double _lastPauseTime = 0;
    bool wasPaused = false;
};
