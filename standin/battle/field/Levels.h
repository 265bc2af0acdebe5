#pragma once

#include "config/tables/army.h"
#include "config/tables/building.h"
#include "config/tables/weapon.h"
#include "standin/world/Purse.h"

namespace standin {

// What units of each level are, and what buildings of it cost, by the tables that the client reads too: one for troops,
// and one for the buildings of each battlefield.
class Levels {
public:
    // Nothing grows.
    Levels() = default;
    Levels(const qv::TArmyUpLevelCost& troops, const qv::TBuildingCost& buildings, int32_t battlefield)
        : troops(&troops), buildings(&buildings), battlefield(battlefield)
    {
    }

    // As factors of what it is at its first level.
    struct Strength {
        float attack = 1, defence = 1, hitPoints = 1, sight = 1, range = 1, speed = 1;
        float endurance = 1; // how long its supplies last
        float repair = 1;    // how fast it is refilled

        Strength& operator*=(const Strength& more);
        bool operator==(const Strength&) const = default;
    };
    Strength Of(int32_t weapon, int32_t level) const;
    int32_t HighestOf(const qv::CombatWeaponInfo& weapon) const;

    // Of a new building, or of the step to a higher level.
    Purse::Goods PriceOf(int32_t building, int32_t level = 1) const;
    int32_t PriceOfRestoring(int32_t building, int32_t level) const;
    // Facility points that it takes up.
    int32_t PointsOf(int32_t building, int32_t level) const;
    // On top of that, at the next level; 0 when there is none.
    int32_t PointsForNext(int32_t building, int32_t level) const;

private:
    // None for troops.
    const qv::BuildingCost* Find(int32_t building, int32_t level) const;

    const qv::TArmyUpLevelCost* troops = nullptr;
    const qv::TBuildingCost* buildings = nullptr;
    int32_t battlefield = 0;
};

}
