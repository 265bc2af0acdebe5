#pragma once

#include "config/tables/tech.h"

#include <cstdint>

namespace standin {

struct Player;

// Battle techs that the player knows.
int32_t CountResearched(Player& player);
// With which of his trees of the lobby he fights; 0: he is choosing another one.
int32_t& TreeOf(Player& player, const qv::TTechTreesInfo& trees);
}
