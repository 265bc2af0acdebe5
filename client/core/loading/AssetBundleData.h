#pragma once

#include "client/names.h"
#include "engine/assets/BundleHash.h"

#include <cstdint>
#include <string>
#include <vector>

// A bundle that the client loads at its start, or a unit's that it loads when the unit is first shown.
struct AssetBundleData {
    std::string packageName; // "Skein/基础包": the folder's name and its own
    BundleHash hash;         // the version that the client wants
    bool isDownLoad = false; // the last loaded version was another one
    std::vector<std::string> assetsName;
    uint64_t size = 0; // bytes; 0 when the servers don't say

    // Without its folder, as the cache and the UI know it.
    std::string BareName() const;
    // The servers' switches call a bundle by its name or, where that isn't plain English, by this number.
    static std::string SwitchNumber(std::string_view name);
};
