#pragma once

#include "standin/world/World.h"

namespace standin {

// On some battlefields a role's first victory brings more. The row that says of what; 0 when there is none, or the role
// has won there already.
int32_t FirstWinOf(const World& world, Role& role, int32_t battlefield);
// That victory's reward.
void Multiply(const World& world, int32_t firstWin, Purse::Goods& reward);

}
