/*
 * Looks up a battlefield's cup level and turns it around into a page number.
 */
#include "client/session/battlefield/LeagueCup.h"

#include "client/core/ConfigSets.h"
#include "config/tables/battlefield_reward.h"

#include <algorithm>

int32_t LeagueCup::LevelOf(int32_t battlefield)
{
    const BattlefieldCup* row = Config<TBattlefieldCup>().Get(battlefield);
    return row ? row->needGangMatchLevel : 0;
}

int32_t LeagueCup::PageOf(int32_t battlefield)
{
    constexpr int32_t Highest = 3;
    // Level 3 gives page 0, level 1 page 2.
    return std::clamp(Highest - LevelOf(battlefield), 0, Highest);
}
