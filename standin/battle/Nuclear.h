#pragma once

#include "standin/battle/Battle.h"

namespace standin {

// Brings goods to the nuclear city. What it doesn't need comes back to where they are from.
void Donate(Player& player, const Purse::Goods& goods, const qv::MapObjId& from = {});
// As if the player had brought all.
void CompleteWeapon(Player& player);

}
