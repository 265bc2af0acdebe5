#pragma once

#include "protocol/messages/lobby/battle.h"
#include "standin/world/Outcome.h"

#include <map>

namespace standin {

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
