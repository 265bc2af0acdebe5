#pragma once

#include "standin/world/World.h"

namespace standin {

// Asks a role to join the alliance of another. Gives the reason when that can't be, and 0 else.
int32_t InviteIntoAlliance(World& world, Role& from, int64_t invited);

}
