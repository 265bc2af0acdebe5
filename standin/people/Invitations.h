#pragma once

#include "standin/world/World.h"

#include <set>

namespace standin {

// Alliances whose invitation the role has accepted while it was in another one: it still waits.
struct AcceptedTooEarly : std::set<int64_t> {};

// Asks a role to join the alliance of another. Gives the reason when that can't be, and 0 else.
int32_t InviteIntoAlliance(World& world, Role& from, int64_t invited);

}
