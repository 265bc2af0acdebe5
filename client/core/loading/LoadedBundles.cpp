#include "client/core/loading/LoadedBundles.h"

#include "engine/Log.h"
#include "engine/text/ReplaceAll.h"
#include "engine/text/SmallLetters.h"

#include <utility>

void LoadedBundles::Add(const std::shared_ptr<Bundle>& bundle, const AssetBundleData& data)
{
    _bundles[data.packageName] = bundle;
    _records[data.packageName] = data;
    const bool isRich = data.packageName.ends_with("_hd");
    for (std::string asset : data.assetsName) {
        for (const std::string_view ending : {".png", ".tga", ".PNG", ".TGA"})
            ReplaceAll(asset, ending, "");
        // The first bundle that lists an asset keeps it.
        _assets.try_emplace(SmallLetters(asset) + (isRich ? "_hd" : ""), bundle);
    }
}

void LoadedBundles::Clear()
{
    _assets.clear();
    for (auto& [name, bundle] : std::exchange(_bundles, {}))
        bundle->Unload();
}

std::shared_ptr<Bundle> LoadedBundles::Find(const std::string& name) const
{
    for (const char* folder : {"", "Skein/", "hd/"})
        if (const auto found = _bundles.find(folder + name); found != _bundles.end()) return found->second;
    return nullptr;
}

const AssetBundleData* LoadedBundles::RecordOf(const std::string& packageName) const
{
    const auto found = _records.find(packageName);
    return found == _records.end() || !_bundles.contains(packageName) ? nullptr : &found->second;
}

std::shared_ptr<Bundle> LoadedBundles::FindKernel(std::string name, bool rich) const
{
    ReplaceAll(name, "\u0131", "i"); // a Turkish device writes it so
    name = SmallLetters(name);
    const auto found = rich ? Find(name + "_hd") : nullptr;
    return found ? found : Find(name);
}

std::shared_ptr<Bundle> LoadedBundles::FindWith(const std::string& asset, bool rich) const
{
    const std::string name = SmallLetters(asset);
    auto found = rich ? _assets.find(name + "_hd") : _assets.end();
    if (found == _assets.end()) found = _assets.find(name);
    if (found != _assets.end()) return found->second;
    Log::Once(LogLevel::Error, fmt::format("Can't find asset '{}' in extensive assets.", asset));
    return nullptr;
}
