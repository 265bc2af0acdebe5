#pragma once

#include "standin/battle/field/Unit.h"
#include "standin/world/Purse.h"

namespace standin {

// What players build around their cities: camps, factories for weapons and supplies, markets.
constexpr int32_t Buildings[] = {Weapon::Camp, 2007, 2024, 2025};

// What buildings cost: money, and what the cities have in store.
inline Purse::Goods PriceOfNew(int32_t weapon)
{
    if (weapon == Weapon::Bunker) return {{qv::GT_MONEY, 300}, {qv::GT_STEEL, 200}};
    return {{qv::GT_MONEY, 500}, {qv::GT_STEEL, 100}};
}
inline Purse::Goods PriceOfUpgrade(int32_t level)
{
    return {{qv::GT_MONEY, 800 * level}, {qv::GT_PEOPLE, 50 * level}, {qv::GT_STEEL, 300 * level}};
}

}
