#pragma once

#include "protocol/messages/lobby/role_activity.h"
#include "standin/world/World.h"

#include <vector>

namespace standin {

// How far a role is in the lobby's activities, all of which go on. Its deeds say that; what it has claimed is kept
// here.
class Activities {
public:
    // As they stand now.
    static Activities& Of(World& world, Role& role);

    // ActivityInfo.type
    enum Type { Season = 11, Comeback = 13, Pass = 14, Fund = 21, Merit = 22 };
    // TaskData.state
    enum State { Open = 0, Finished = 1, Claimed = 2, FreeClaimed = 3, PaidClaimed = 4 };
    static constexpr int32_t StageClaimed = 2; // ActivityData.state
    static constexpr int32_t Bought = 2;       // ActivityData.used

    std::vector<qvio::Shared<qv::ActivityData>> all;

    std::vector<int64_t> invited; // roles that have entered this one's code
    int64_t day = 0;              // for which those of a day are told

    // None when the tables have no such activity.
    qv::ActivityData* Find(int32_t activityId);
};

}
