#pragma once

#include "client/core/AssetBundleData.h"
#include "engine/assets/Bundles.h"
#include "engine/assets/Prefab.h"
#include "engine/object/Component.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

class ILoadingProgressBar;
class HotfixScripts;

// Brings the bundles up to date and loads them, the patch package last, whose scripts then mend the client.
class GameDataLoadManager : public Component {
public:
    static constexpr const char* PatchPackage = "补丁包";

    static Ref<GameDataLoadManager> Instance();
    static bool IsReady();
    static void SetIsReady(bool ready);

    using Receiver = std::function<void(const std::shared_ptr<Bundle>&, const AssetBundleData&)>;
    struct Source {
        std::string assetUrl;                // of the server's bundles
        std::string assetPatchUrl;           // of the patch package; empty when there is none
        std::string streamFolder;            // of the bundles that the client brings along
        bool isLoadFromStreamAssets = false; // load these, and not the server's
        int32_t assetBundleVersion = 0;
    };
    void StartLoadAssetBundle(Source source, Receiver loadCallback);
    // One listed bundle again.
    Routine LoadAssetAsync(AssetBundleData data);

    // Models of units are loaded when they are first shown. None while one is on its way; `progress` is told the bytes
    // that are there by then.
    using Progress = std::function<void(int64_t received)>;
    std::shared_ptr<Prefab> LoadTroopAssetBundle(const std::string& unit, Progress progress = {});
    bool IsDownLoadTroopAssetBundle(const std::string& unit) const;
    bool HaveTroopAssetBundle(const std::string& unit) const;

    // Runs a script that its caller has verified.
    void LoadLuaEvent(const std::string& script);

    GameDataLoadManager();
    ~GameDataLoadManager() override;

protected:
    void OnCreate() override;

private:
    Routine LoadAllData();
    Routine LoadSizeData(std::string folder);
    Routine LoadMainAssetAsync(std::string folder);
    Routine Request(std::string address, AssetBundleData data, std::shared_ptr<Bundle>& loaded);
    Routine LoadPatchPackage(bool& reported);
    Routine LoadTroop(AssetBundleData data, std::string unit, Progress progress);
    Routine Fail(std::string address, std::string error);

    void AddListed(const std::string& folder, const std::string& name, const BundleHash& hash);
    void ApplyForceClear();
    void Keep(AssetBundleData& data, const std::shared_ptr<Bundle>& bundle);
    void LoadLuaEvent(const Bundle& patch, const BundleHash& expected);
    const AssetBundleData* FindTroop(const std::string& unit) const;
    const std::string& GetAssetBundlePath() const;

    Source source;
    Receiver _loadCallback;
    std::map<std::string, std::shared_ptr<Bundle>> _bundles;
    std::vector<AssetBundleData> _netBundles;
    std::vector<AssetBundleData> _troopBundles;
    AssetBundleData _patchData;
    std::map<std::string, uint64_t> _assetBundleSize;
    uint64_t _totalSize = 1;
    uint64_t _curSize = 0;
    std::map<std::string, std::shared_ptr<Prefab>> _loadTroops;
    std::unique_ptr<HotfixScripts> _luaEnv;
};
