#pragma once

#include "standin/world/Now.h"

#include <cstdint>
#include <map>

namespace qv {
struct Goods;
}

namespace standin {

// A role's unit types: their levels and skins.
struct Wardrobe {
    static constexpr int64_t ForEver = INT64_MAX;

    struct Unit {
        int32_t level = 1;
    };
    struct Worn {
        int32_t effect = 0, look = 0; // skins
    };
    std::map<int32_t, Unit> units;    // unlocked ones, by weapon; none before the lobby was asked
    std::map<int32_t, Worn> worn;     // by weapon: also what a locked one will wear
    std::map<int32_t, int64_t> skins; // until when the role has each, in milliseconds since 1970
    std::map<int32_t, int32_t> sets;  // opened

    // The usual look takes the place of a skin that has run out.
    Worn WornBy(int32_t weapon) const
    {
        const auto found = worn.find(weapon);
        if (found == worn.end()) return {};
        const auto current = [this](int32_t skin) { return Has(skin) ? skin : 0; };
        return {current(found->second.effect), current(found->second.look)};
    }
    bool Has(int32_t skin) const
    {
        const auto owned = skins.find(skin);
        return owned != skins.end() && owned->second > Now();
    }
    // Nobody forms what he has still to unlock, or makes weapons for it.
    bool IsLocked(int32_t weapon) const { return !units.empty() && !units.contains(weapon); }
    bool HasForEver(int32_t skin) const
    {
        const auto owned = skins.find(skin);
        return owned != skins.end() && owned->second == ForEver;
    }
};

// The skin that these goods give; 0 for others. It can take several.
int32_t SkinOf(const qv::Goods& goods);
int32_t NumberForSkin(const qv::Goods& goods);

}
