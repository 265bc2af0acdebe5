#pragma once

#include <map>
#include <string>
#include <string_view>

// What is fixed in a build of the client: the text "config" that it brings along, "key:value" in each line. Where a
// property's key is missing, asking for it throws.
class CommonConfig {
public:
    // May be called on any thread.
    static const CommonConfig& Instance();
    // Takes the place of the text that the build brings along. Before the first use of Instance, or in a test.
    static void Use(std::string_view text);

    explicit CommonConfig(std::string_view text);

    const std::string& Version() const { return Get("bundleVersion"); }
    const std::string& DisplayVersion() const { return Get("displayVersion"); }
    const std::string& GateServerPath() const { return Get("gateServerPath"); } // divided by '#'
    const std::string& URLAssets() const { return Get("urlAssets"); }
    const std::string& StoreChannel() const { return Get("storeChannel"); }
    bool BRelease() const { return Get("bRelease") == "True"; }
    bool AssetLocal() const { return Get("bAssetLocal") == "True"; }

    const std::string& Get(std::string_view key) const;
    std::string Get(std::string_view key, std::string otherwise) const;

private:
    std::map<std::string, std::string, std::less<>> _values;
};
