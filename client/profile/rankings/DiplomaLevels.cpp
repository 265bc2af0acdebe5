/*
 * Finds which level covers a place, the next better level, and the progress between the two.
 */
#include "client/profile/rankings/DiplomaLevels.h"

#include "client/core/ConfigSets.h"
#include "client/ui/goods/RewardIcons.h"
#include "engine/Log.h"

#include <algorithm>

const DiplomaRankingList* DiplomaLevels::GetDiplomaRankData(int32_t rank)
{
    // Bounds are inclusive, and `upper` is the smaller number: a level with upper 11 and lower 20
    // covers places 11 to 20.
    for (const DiplomaRankingList& level : Config<TDiplomaRankingList>()._data)
        if (level.upper <= rank && rank <= level.lower) return &level;
    Log::Warning("TDiplomaRankingList表里找不到对应排名为{}的数据", rank);
    return nullptr;
}

const DiplomaRankingList* DiplomaLevels::GetNextDiplomaRankData(int32_t rank)
{
    const DiplomaRankingList* level = GetDiplomaRankData(rank);
    // The place just before this level belongs to the better one: from upper 11 it looks up place
    // 10.
    return level && level->upper > 1 ? GetDiplomaRankData(level->upper - 1) : nullptr;
}

float DiplomaLevels::Progress(int32_t rank, const DiplomaRankingList& level, const DiplomaRankingList& next)
{
    // At least 1, so the division is never by zero. With lower bounds 100 and 50, place 75 gives
    // 100 * 25 / 50 = 50.
    const int32_t whole = std::max(level.lower - next.lower, 1);
    return std::clamp(100.f * static_cast<float>(level.lower - rank) / static_cast<float>(whole), 0.f, 100.f);
}

void DiplomaLevels::ShowReward(const Ref<ui::List>& list, const DiplomaRankingList& level)
{
    ShowRewards(list, config::ReadGoods(level.reward(), ';', '|'));
}
