#pragma once

#include "standin/world/Purse.h"

namespace standin {

struct Player;

// Brings goods to the nuclear city. What it doesn't need comes back.
void Donate(Player& player, const Purse::Goods& goods);
// As if the player had brought all.
void CompleteWeapon(Player& player);

}
