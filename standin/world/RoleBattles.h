#pragma once

#include "protocol/messages/lobby/battle.h"

#include <map>
#include <string>
#include <vector>

namespace standin {

// How a battle ended for a role: as the battle server says, or as somebody might have fought before the game began.
struct Outcome {
    int32_t duration = 2 * 3600 + 1234; // seconds
    std::string cause = "time";
    std::vector<std::string> names{}; // in the description of the cause
    int32_t result = 2;               // 1 champion, 2 won, 3 lost
    int32_t level = 9, rank = 2, score = 870, victories = 31, lost = 14, cities = 2, steel = 1100;
    int32_t troops = 12, mostTroops = 40, leadership = 12, mostLeadership = 60;

    // What waits in the lobby for it: money, a fifth of it for the victory, and some goods.
    static constexpr int32_t Money = 2500, ForVictory = 416, Goods = 2003, Count = 2;
};

// The battles that a role waits for, is in, or has a reward from, one on each battlefield.
struct RoleBattles {
    struct One {
        int32_t state; // by the constants of LobbyBattlecopyBean
        int64_t room = 0;
        int64_t since = 0; // milliseconds since 1970 (UTC)
        Outcome outcome{}; // once it has ended
    };
    std::map<int32_t, One> all;
    bool isNews = false; // the client has not been told

    bool Has(int32_t battlefield, int32_t state) const
    {
        const auto found = all.find(battlefield);
        return found != all.end() && found->second.state == state;
    }
};

}
