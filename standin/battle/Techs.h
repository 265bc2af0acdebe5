#pragma once

#include <cstdint>

namespace standin {

struct Player;

// Battle techs that the player knows.
int32_t CountResearched(Player& player);

}
