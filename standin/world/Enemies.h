#pragma once

#include "standin/world/Alliances.h"

#include <map>

namespace standin {

// How often alliances have been attacked in battles, and by whom: world.Kept<Enemies>().
class Enemies {
public:
    struct Attacker {
        Alliance alliance{}; // as it was; the computer's is in no list of the lobby
        int32_t attacks = 0;
    };

    void Count(int64_t attacked, const Alliance& by, int32_t attacks = 1)
    {
        Attacker& attacker = all[attacked][by.id];
        attacker.alliance = by;
        attacker.attacks += attacks;
    }
    const std::map<int64_t, Attacker>& Of(int64_t attacked) { return all[attacked]; }
    // None when it has never attacked anybody.
    const Alliance* Find(int64_t attacker) const
    {
        for (const auto& [attacked, attackers] : all)
            if (const auto found = attackers.find(attacker); found != attackers.end()) return &found->second.alliance;
        return nullptr;
    }

private:
    std::map<int64_t, std::map<int64_t, Attacker>> all;
};

}
