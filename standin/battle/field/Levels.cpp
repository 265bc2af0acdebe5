/*
 * Turns rows of the level tables into factors of strength, prices and points. A weapon whose first
 * level is in the building table of this battlefield is treated as a building, and anything else
 * as a troop. Where a row is missing, the factors are 1 and the costs and points nothing.
 */
#include "standin/battle/field/Levels.h"

#include <algorithm>

namespace standin {

using namespace qv;

Levels::Strength& Levels::Strength::operator*=(const Strength& more)
{
    attack *= more.attack;
    defence *= more.defence;
    hitPoints *= more.hitPoints;
    sight *= more.sight;
    range *= more.range;
    speed *= more.speed;
    endurance *= more.endurance;
    repair *= more.repair;
    return *this;
}

const BuildingCost* Levels::Find(int32_t building, int32_t level) const
{
    return buildings ? buildings->Get({battlefield, building, level}) : nullptr;
}

Levels::Strength Levels::Of(int32_t weapon, int32_t level) const
{
    const BuildingCost *first = Find(weapon, 1), *now = Find(weapon, level);
    if (first) {
        // An hpFactor of 200 at the first level and 300 at this one gives 1.5. A first value of 0
        // can't be divided by, and a level without a row has nothing to compare, so both give 1.
        const auto growth = [&](float BuildingCost::*what) {
            return now && first->*what > 0 ? now->*what / (first->*what) : 1;
        };
        return {.defence = growth(&BuildingCost::defenceVal),
                .hitPoints = growth(&BuildingCost::hpFactor),
                .sight = growth(&BuildingCost::viewRadius),
                .range = growth(&BuildingCost::attackRange)};
    }
    const ArmyUpLevelCost* step = troops ? troops->Get(level) : nullptr;
    if (!step) return {};
    const float growth = 1 + step->factor;
    return {.attack = growth, .defence = growth, .hitPoints = growth};
}

int32_t Levels::HighestOf(const CombatWeaponInfo& weapon) const
{
    if (!Find(weapon.id, 1)) return weapon.maxLevel;
    int32_t level = 1;
    // Stops at the first gap, so levels beyond a missing row don't count.
    while (Find(weapon.id, level + 1))
        ++level;
    return level;
}

Purse::Goods Levels::PriceOf(int32_t building, int32_t level) const
{
    const BuildingCost* row = Find(building, level);
    if (!row) return {};
    Purse::Goods price{{GT_MONEY, static_cast<int32_t>(row->costMoney)},
                       {GT_PEOPLE, static_cast<int32_t>(row->costPeople)}};
    for (const auto& [id, count] : row->Goods())
        price[id] += count;
    return price;
}

int32_t Levels::PointsOf(int32_t building, int32_t level) const
{
    const BuildingCost* row = Find(building, level);
    return row ? row->costFacilityPoint : 0;
}

int32_t Levels::PointsForNext(int32_t building, int32_t level) const
{
    // Beyond the last level PointsOf gives 0, so 0 - 10 = -10 is raised to 0.
    return std::max(PointsOf(building, level + 1) - PointsOf(building, level), 0);
}

int32_t Levels::PriceOfRestoring(int32_t building, int32_t level) const
{
    const BuildingCost* row = Find(building, level);
    return row ? row->rebuildCost : 0;
}

}
