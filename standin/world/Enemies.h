#pragma once

#include "standin/world/Alliances.h"

#include <algorithm>
#include <map>
#include <string>

namespace standin {

// Whom alliances meet in battles, and how often they have been attacked by whom: world.Kept<Enemies>().
class Enemies {
public:
    static constexpr const char* Everywhere = "Iron Circle"; // the computer's, on each battlefield

    // The computer's is in no list of the lobby, and players look at it all the same.
    void Meet(const Alliance& alliance) { met[alliance.id] = alliance; }
    void Count(int64_t attacked, const Alliance& by, int32_t times = 1)
    {
        Meet(by);
        attacks[attacked][by.id] += times;
    }
    const std::map<int64_t, int32_t>& Of(int64_t attacked) { return attacks[attacked]; }
    // As it was when it was met.
    const Alliance* Find(int64_t id) const
    {
        const auto found = met.find(id);
        return found == met.end() ? nullptr : &found->second;
    }
    const Alliance* Find(const std::string& name) const
    {
        const auto found = std::ranges::find_if(met, [&](const auto& each) { return each.second.name == name; });
        return found == met.end() ? nullptr : &found->second;
    }

private:
    std::map<int64_t, Alliance> met;
    std::map<int64_t, std::map<int64_t, int32_t>> attacks;
};

}
