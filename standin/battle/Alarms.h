#pragma once

#include <cstdint>

namespace qv {
struct EnterAttr;
}

namespace standin {

struct Player;
struct Unit;

void WarnOfAttack(Player& player, int64_t by, const Unit& target);
// Somebody has taken it while its owner wasn't there.
void TellOfLostCity(Player& player, int64_t by, const qv::EnterAttr& city);
// He has none any more.
void TellOfLastCity(Player& player, int64_t by);

}
