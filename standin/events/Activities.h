#pragma once

#include "protocol/messages/lobby/role_activity.h"
#include "standin/world/World.h"

#include <vector>

namespace standin {

// What a role has done in the lobby's activities. All of the tables go on; each begins with something to claim,
// something half done and something to begin.
class Activities {
public:
    static Activities& Of(World& world, Role& role);

    // ActivityInfo.type
    enum Type { Season = 11, Pass = 14, FirstCharge = 15, Fund = 21, Merit = 22 };
    // TaskData.state
    enum State { Open = 0, Finished = 1, Claimed = 2, FreeClaimed = 3, PaidClaimed = 4 };
    static constexpr int32_t StageClaimed = 2; // ActivityData.state
    static constexpr int32_t Bought = 2;       // ActivityData.used

    std::vector<qvio::Shared<qv::ActivityData>> all;

    // None when the tables have no such activity.
    qv::ActivityData* Find(int32_t activityId);
};

}
