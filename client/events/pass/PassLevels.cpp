/*
 * Tells from a task's logic id which of its values is the target, and whether a level is written
 * as a name or as a number.
 */
#include "client/events/pass/PassLevels.h"

#include "client/core/ConfigSets.h"
#include "config/tables/activity.h"
#include "config/tables/role.h"

#include <algorithm>

enum Logic { ScoreRank = 118, Rank = 183, Level = 272 }; // ActivityTask.tTaskLogicId

static bool IsLevel(const ActivityTask& task)
{
    const int32_t logic = task.tTaskLogicId;
    return logic == ScoreRank || logic == Rank || logic == Level;
}

int32_t PassLevels::GetTarget(const ActivityTask& task)
{
    // The three rank and level kinds keep their target in tValue1, the others in tValue2.
    return IsLevel(task) ? task.tValue1 : task.tValue2;
}

template <class Table>
static std::string NameOf(int32_t level)
{
    const auto* row = Config<Table>().Get(level);
    // A level without a row is shown as its number.
    return row ? row->name() : std::to_string(level);
}

std::string PassLevels::ToText(const ActivityTask& task, int32_t level)
{
    // Returns before the raising to 1 below, so a score rank of 0 is looked up as 0, while 0 for
    // the other two kinds becomes 1.
    if (task.tTaskLogicId == ScoreRank) return NameOf<TLobbyRoleBattlescoreLevel>(level);
    if (IsLevel(task)) level = std::max(level, 1); // where everybody begins
    if (task.tTaskLogicId == Rank) return NameOf<TLobbyRoleLevel>(level);
    return std::to_string(level);
}
