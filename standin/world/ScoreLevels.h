#pragma once

#include "config/tables/role.h"

namespace standin {

class World;
class Role;

// The points of all its battles, and the level that they have reached.
int32_t ScoreOf(Role& role);
const qv::LobbyRoleBattlescoreLevel& ScoreLevelOf(World& world, Role& role);
const qv::LobbyRoleBattlescoreLevel& ScoreLevelAt(World& world, int32_t points);
// Beyond the last level none.
const qv::LobbyRoleBattlescoreLevel* ScoreLevelAfter(World& world, const qv::LobbyRoleBattlescoreLevel& level);

}
