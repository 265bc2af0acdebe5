#include "client/events/pass/PassLevels.h"

#include "client/core/ResourceLoader.h"
#include "config/tables/activity.h"
#include "config/tables/role.h"

enum Logic { ScoreRank = 118, Rank = 183, Level = 272 }; // ActivityTask.tTaskLogicId

int32_t PassLevels::GetTarget(const ActivityTask& task)
{
    const int32_t logic = task.tTaskLogicId;
    const bool isLevel = logic == ScoreRank || logic == Rank || logic == Level;
    return isLevel ? task.tValue1 : task.tValue2;
}

template <class Table>
static std::string NameOf(int32_t level)
{
    const auto* row = ResourceLoader::GetConfig<Table>().Get(level);
    return row ? row->name() : std::to_string(level);
}

std::string PassLevels::ToText(const ActivityTask& task, int32_t level)
{
    if (task.tTaskLogicId == ScoreRank) return NameOf<TLobbyRoleBattlescoreLevel>(level);
    if (task.tTaskLogicId == Rank) return NameOf<TLobbyRoleLevel>(level);
    return std::to_string(level);
}
