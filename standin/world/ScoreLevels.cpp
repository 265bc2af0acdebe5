/*
 * Turns the battle score in a role's Deeds into a row of the level table. The table is read on
 * first use and then kept by the world.
 */
#include "standin/world/ScoreLevels.h"

#include "standin/world/Deeds.h"
#include "standin/world/World.h"

#include <algorithm>

namespace standin {

using namespace qv;

static const TLobbyRoleBattlescoreLevel& LevelsOf(World& world)
{
    auto& levels = world.Kept<TLobbyRoleBattlescoreLevel>();
    if (levels._data.empty())
        levels = world.content.ReadTable<TLobbyRoleBattlescoreLevel>("tlobby_role_battlescore_level");
    return levels;
}

int32_t ScoreOf(Role& role)
{
    return role.Kept<Deeds>().Ever(DeedKind::BattleScore);
}

const LobbyRoleBattlescoreLevel& ScoreLevelOf(World& world, Role& role)
{
    return ScoreLevelAt(world, ScoreOf(role));
}

const LobbyRoleBattlescoreLevel& ScoreLevelAt(World& world, int32_t points)
{
    const auto& levels = LevelsOf(world)._data;
    // Finds the first level that asks for more, and takes the one before. With levels from 0, 100
    // and 300, both 100 and 150 points give the second. The rows must ascend by battlescore; fewer
    // points than the first asks still give the first.
    const auto next = std::ranges::upper_bound(levels, points, {}, &LobbyRoleBattlescoreLevel::battlescore);
    return next == levels.begin() ? *next : *std::prev(next);
}

const LobbyRoleBattlescoreLevel* ScoreLevelAfter(World& world, const LobbyRoleBattlescoreLevel& level)
{
    return LevelsOf(world).Get(level.level + 1);
}

}
