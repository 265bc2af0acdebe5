/*
 * Finds an activity's season in the config table and sorts achievements by it.
 */
#include "client/profile/results/LadderSeasons.h"

#include "client/core/ConfigSets.h"
#include "config/tables/ranking.h"

#include <algorithm>

int32_t LadderSeasons::NumberOf(int32_t activity)
{
    const RankActivity* row = Config<TRankActivity>().Get(activity);
    return row ? row->season : 0;
}

std::vector<Shared<SeasonAchievementKing>> LadderSeasons::LatestFirst(std::vector<Shared<SeasonAchievementKing>> kings)
{
    // Equal seasons keep their order; seasons 2, 0, 5 become 5, 2, 0, with unknown activities
    // counting as 0.
    std::ranges::stable_sort(kings, std::greater(), [](const auto& king) { return NumberOf(king->activityId); });
    return kings;
}
