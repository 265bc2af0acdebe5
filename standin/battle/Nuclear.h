#pragma once

#include "standin/world/Purse.h"

namespace standin {

struct Player;

// Brings goods to the nuclear city. Gives back what it doesn't need.
Purse::Goods Donate(Player& player, const Purse::Goods& goods);
// As if the player had brought all.
void CompleteWeapon(Player& player);

}
