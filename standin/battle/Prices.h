#pragma once

#include "protocol/codec/Map.h"
#include "standin/battle/field/Unit.h"

namespace standin {

struct Player;

// What players build around their cities: camps, factories for weapons and supplies, markets.
constexpr int32_t WeaponFactory = 2007;
constexpr int32_t Buildings[] = {Weapon::Camp, WeaponFactory, 2024, 2025};
constexpr int32_t MostOfAKind = 8;

// That the player's facilities take up, once all that is ordered is done.
int32_t FacilityPointsOf(const Player& player);

// For a job of the player's engineers. Gives the reason when they can't take it or he can't pay, and 0 else.
[[nodiscard]] int32_t PayEngineers(Player& player, const qv::MapObjId& army, const Purse::Goods& price);

// Messages have money apart, and then what comes from cities.
inline qvio::Map<int32_t, int32_t> WithoutMoney(const Purse::Goods& price)
{
    qvio::Map<int32_t, int32_t> goods;
    for (const auto& [id, count] : price)
        if (id != qv::GT_MONEY && count > 0) goods[id] = count;
    return goods;
}

}
