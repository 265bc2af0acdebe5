#pragma once

#include "client/core/loading/AssetBundleData.h"
#include "engine/assets/Bundle.h"

#include <map>
#include <memory>
#include <string>

// The bundles that are loaded, by their names and by what they hold. `rich` asks for the "_hd" one first.
class LoadedBundles {
public:
    void Add(const std::shared_ptr<Bundle>& bundle, const AssetBundleData& data);
    // Whatever was read from them is gone.
    void Clear();

    // With or without its folder.
    std::shared_ptr<Bundle> Find(const std::string& name) const;
    const AssetBundleData* RecordOf(const std::string& packageName) const;
    std::shared_ptr<Bundle> FindKernel(std::string name, bool rich) const;
    std::shared_ptr<Bundle> FindWith(const std::string& asset, bool rich) const;

private:
    std::map<std::string, std::shared_ptr<Bundle>> _bundles;
    std::map<std::string, AssetBundleData> _records;
    std::map<std::string, std::shared_ptr<Bundle>> _assets;
};
