#pragma once

#include "protocol/messages/ls/globallist_army.h"
#include "protocol/messages/ls/login.h"
#include "protocol/messages/ls/view.h"
#include "standin/battle/field/Battlefield.h"

#include <vector>

namespace standin {

// As long as a troop has enough of all that it can carry: hours.
constexpr int32_t SuppliesLast = 6;
// How many troops more each city allows.
constexpr int32_t TroopsOfCity = 5;

// What windows show of the objects on a battlefield.
std::vector<qvio::Shared<qv::GroupArmy>> Troops(const Battlefield& field, int64_t owner);
// With what is in store for it.
qv::CityInfo CityOf(const qv::EnterAttr& centre, const Purse::Goods& stored);
qv::ShortcutInfoRes::Data Summary(const Unit& unit, const qv::CombatWeaponInfo& weapon, float endurance);
qv::LCMapObjInfoRes::Data Details(const Unit& unit, const qv::CombatWeaponInfo& weapon, const Battlefield& field,
                                  const Purse::Goods& stored);

}
