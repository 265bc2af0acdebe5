#pragma once

#include "protocol/messages/ls/globallist_army.h"
#include "protocol/messages/ls/login.h"
#include "protocol/messages/ls/view.h"
#include "standin/battle/field/Battlefield.h"

#include <vector>

namespace standin {

struct Depot;

// How many troops more each city allows.
constexpr int32_t TroopsOfCity = 5;

// What windows show of the objects on a battlefield.
std::vector<qvio::Shared<qv::GroupArmy>> Troops(const Battlefield& field, int64_t owner);
// With what its owner has.
qv::CityInfo CityOf(const qv::EnterAttr& centre, const Depot& depot);
qv::ShortcutInfoRes::Data Summary(const qv::EnterAttr& object);
qv::LCMapObjInfoRes::Data Details(const qv::EnterAttr& object, const qv::CombatWeaponInfo& weapon, const Depot& depot);

}
