#pragma once

#include "standin/world/World.h"

#include <string>

namespace standin {

// The alliance of a role that is in none of the lobby's, as rankings or battles name it.
struct NamedAlliance : std::string {};

// The battles that whoever stands there in the ranking of all players has won.
int32_t VictoriesAt(int32_t place);
// Adds them to his past, beside some that he has lost.
void CountVictories(Role& role, int32_t place);

// Rankings are full of players whom only their rows know. Makes the one of that name, or with that id, as his row says.
// None without one.
Role* MakeRanked(World& world, Role& asker, const std::string& name);
Role* MakeRanked(World& world, Role& asker, int64_t id);

}
