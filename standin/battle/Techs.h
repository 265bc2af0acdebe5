#pragma once

#include "config/tables/tech.h"
#include "standin/battle/field/Levels.h"

#include <cstdint>
#include <string>

namespace standin {

struct Player;

// What a technology makes better: its picture tells.
Levels::Strength StrengthBy(const std::string& icon, float factor);
// Battle techs that the player knows.
int32_t CountResearched(Player& player);
// With which of his trees of the lobby he fights.
int32_t& TreeOf(Player& player, const qv::TTechTreesInfo& trees);
}
