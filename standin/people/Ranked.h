#pragma once

#include "standin/world/World.h"

#include <string>

namespace standin {

// The alliance that a ranking names for a role; nobody else knows it.
struct NamedAlliance : std::string {};

// Rankings are full of players whom only their rows know. Makes the one of that name, as his row says. None without
// one.
Role* MakeRanked(World& world, Role& asker, const std::string& name);

}
