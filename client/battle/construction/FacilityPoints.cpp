/*
 * Looks up facility points in the config tables, keyed by the current battle's id, alone or with
 * weapon and level. A missing row counts as 0 points, as a limit and as a cost.
 */
#include "client/battle/construction/FacilityPoints.h"

#include "client/core/ConfigSets.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "config/tables/battlefield.h"
#include "config/tables/building.h"

int32_t FacilityPoints::MostOf(int32_t kind)
{
    const auto* settings = Config<TInitGConfig>().Get(CurrentBattle::Id());
    return settings ? settings->FacilityPoints(kind) : 0;
}

int32_t FacilityPoints::CostOf(int32_t weapon, int32_t level)
{
    const auto* cost = Config<TBuildingCost>().Get({CurrentBattle::Id(), weapon, level});
    return cost ? cost->costFacilityPoint : 0;
}
