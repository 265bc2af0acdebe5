/*
 * Collects a mission's rewards from four pairs of columns, skipping pairs without a positive id
 * and count; a repeated id stays as separate entries.
 */
#include "config/tables/mission.h"

namespace qv {

std::vector<config::GoodsCount> Mission::Rewards() const
{
    std::vector<config::GoodsCount> rewards;
    const config::GoodsCount pairs[] = {
        {rewardId1, rewardNum1}, {rewardId2, rewardNum2}, {rewardId3, rewardNum3}, {rewardId4, rewardNum4}};
    for (const auto& [id, count] : pairs)
        if (id > 0 && count > 0) rewards.push_back({id, count});
    return rewards;
}

}
