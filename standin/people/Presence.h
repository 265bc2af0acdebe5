#pragma once

#include "standin/world/Now.h"

#include <map>

namespace standin {

// Whether somebody plays a role right now: role.Kept<Presence>().
struct Presence {
    int64_t lastPoll = 0;            // of its client, or its login, milliseconds since 1970 (UTC)
    bool isAlwaysThere = false;      // also when nobody plays it
    std::map<int64_t, bool> friends; // whom it has been told to be there

    bool IsThere() const
    {
        constexpr int64_t Patience = 40 * 1000; // in a battle, clients ask every 15 seconds
        return isAlwaysThere || Now() - lastPoll < Patience;
    }
};

}
