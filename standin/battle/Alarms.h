#pragma once

#include <cstdint>

namespace standin {

struct Player;
struct Unit;

void WarnOfAttack(Player& player, int64_t by, const Unit& target);
// Somebody has taken it.
void TellOfLastCity(Player& player, int64_t by);

}
