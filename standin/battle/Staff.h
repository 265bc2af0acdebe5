#pragma once

#include "protocol/messages/client/objects.h"
#include "standin/world/Deeds.h"
#include "standin/world/Now.h"

#include <map>
#include <set>
#include <vector>

namespace standin {

// Those whom a role has last chosen fight in its next battle, too.
struct LastOfficers {
    std::set<int32_t> ids;
};

// What the battle server keeps for a player beside the field itself.
struct Staff {
    int32_t level = 2, experience = 20; // since that level began
    int32_t earned = 70;                // experience, in all
    int32_t money = 0;                  // of this battle; the lobby's gold is another
    std::map<int32_t, int32_t> spent;   // money and goods, by their ids

    qvio::Map<qv::MapObjId, int32_t> groups; // of the troops

    int64_t suppliedUntil = Now(); // the troops have used what they need, in milliseconds since 1970
    int64_t restsAgainAt = 0;      // as well
    bool restsWithAllies = true;
    struct Study {
        int32_t level = 0, exp = 0;
        int32_t points = 0; // of leadership, on top of those from the battle level
    } study;

    std::set<int32_t> officers; // who fight here
    int32_t morePlaces = 0;     // for them, beyond the free ones

    int32_t policyPoints = 8;
    std::map<int32_t, int64_t> readyAt; // policies, in seconds since 1970
    int64_t coverEnds = 0;              // milliseconds since 1970

    bool hasComeBack = false; // after he had gone

    std::set<int32_t> reached;     // missions, also when what they asked for is gone again
    std::set<int32_t> submitted;   // of those
    std::vector<int32_t> progress; // of the others, as it was told last
    Tally done;                    // in this battle
};

}
