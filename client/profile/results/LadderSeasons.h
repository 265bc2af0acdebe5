#pragma once

#include "client/names.h"
#include "protocol/messages/lobby/role_achievement.h"

// The ladder's seasons, which servers tell by their activity.
class LadderSeasons {
public:
    // 0 for an activity that no table knows.
    static int32_t NumberOf(int32_t activity);
    static std::vector<Shared<SeasonAchievementKing>> LatestFirst(std::vector<Shared<SeasonAchievementKing>> kings);
};
