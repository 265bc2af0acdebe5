#pragma once

#include "client/core/loading/AssetBundleData.h"
#include "engine/assets/Bundles.h"
#include "engine/assets/Prefab.h"
#include "engine/object/Component.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

class HotfixScripts;

// Brings the bundles up to date and loads them, the patch package last, whose scripts then mend the client.
class GameDataLoadManager : public Component {
public:
    static Ref<GameDataLoadManager> Instance();
    static bool IsReady();

    struct Source {
        std::string assetUrl;      // of the server's bundles
        std::string assetPatchUrl; // of the patch package; empty when there is none
        std::string streamFolder;  // of the bundles that the client brings along; empty when it brings none
        int32_t assetBundleVersion = 0;
    };
    using Receiver = std::function<void(const std::shared_ptr<Bundle>&, const AssetBundleData&)>;
    void StartLoadAssetBundle(Source source, Receiver loadCallback);
    // A bundle that was loaded before.
    void Reload(const AssetBundleData& data);

    // Models of units are loaded when they are first shown: none while one is on its way. `progress` is told the bytes
    // that have arrived.
    using Progress = std::function<void(int64_t received)>;
    std::shared_ptr<Prefab> LoadTroopAssetBundle(const std::string& unit, Progress progress = {});
    bool IsDownLoadTroopAssetBundle(const std::string& unit) const;
    bool HaveTroopAssetBundle(const std::string& unit) const { return FindTroop(unit); }

    // Runs a script that its caller has verified. What it does wrong is logged.
    void LoadLuaEvent(const std::string& script);

    GameDataLoadManager();
    ~GameDataLoadManager() override;

protected:
    void OnCreate() override;

private:
    void Clear();
    Routine LoadAllData();
    Routine LoadLists();
    Routine LoadListed(bool isDownLoad);
    Routine LoadPatchPackage();
    Routine Finish(AssetBundleData data, std::shared_ptr<BundleRequest> request);
    Routine Fail(std::string address, std::string error);
    Routine LoadTroop(AssetBundleData data, std::string unit, Progress progress);

    std::string Root() const;
    std::string AddressOf(const AssetBundleData& data) const;
    std::shared_ptr<BundleRequest> Request(const AssetBundleData& data) const;
    void ReadSizes(const std::string& list);
    void ReadManifest(const std::string& folder, const std::string& list);
    void AddListed(const std::string& folder, const std::string& name, const BundleHash& hash);
    void ApplyForceClear() const;
    void MarkStreamingCached() const;
    void ShowProgress(const AssetBundleData& data, int64_t received) const;
    void Keep(AssetBundleData& data, const std::shared_ptr<Bundle>& bundle);
    void RunHotfix(Bundle& patch, const BundleHash& expected);
    const AssetBundleData* FindTroop(const std::string& unit) const;

    Source _source;
    Receiver _loadCallback;
    bool isLoadFromStreamAssets = false;
    bool _isReady = false;
    std::vector<AssetBundleData> _netBundles;
    std::vector<AssetBundleData> _troopBundles;
    AssetBundleData _patchData;
    std::map<std::string, uint64_t> _assetBundleSize;
    uint64_t _totalSize = 1;
    uint64_t _curSize = 0;
    std::map<std::string, std::shared_ptr<Prefab>> _loadTroops; // none while it is on its way
    std::unique_ptr<HotfixScripts> _luaEnv;
};
