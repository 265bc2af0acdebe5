/*
 * Sorts battlefields into kinds by the columns of their table rows. The yes-or-no questions go
 * through one helper that looks up the row and applies a test; the tab asks a second table first.
 */
#include "client/session/battlefield/BattleKinds.h"

#include "client/core/ConfigSets.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "config/tables/battlefield.h"

template <class Test>
static bool Is(int32_t battleId, Test test)
{
    const Battlefield* row = Config<TBattlefield>().Get(battleId);
    // A missing row gives false before the test runs, so the tests may use the row freely.
    return row && test(*row);
}

BattleTab BattleKinds::TabOf(int32_t battleId)
{
    const InitGConfig* settings = Config<TInitGConfig>().Get(battleId);
    // A tab set in the table wins over the member type: 3 gives Ladder, while 0 or a missing row
    // goes on to the rule below, where an unknown battlefield ends as Personal.
    if (settings && settings->lable > 0) return static_cast<BattleTab>(settings->lable);
    const bool isForAlliances =
        Is(battleId, [](const Battlefield& row) { return row.memberType == Battlefield::Alliances; });
    return isForAlliances ? BattleTab::Alliance : BattleTab::Personal;
}

bool BattleKinds::isScoreBatttle(int32_t battleId)
{
    // Type 2 also counts for isAutoNoneBatttle, so each battlefield of that kind is a score battle
    // too.
    return Is(battleId, [](const Battlefield& row) { return row.newMemberType == 1 || row.newMemberType == 2; });
}

bool BattleKinds::isAutoNoneBatttle(int32_t battleId)
{
    return Is(battleId, [](const Battlefield& row) { return row.newMemberType == 2; });
}

bool BattleKinds::isRandomSingleBattle(int32_t battleId)
{
    return Is(battleId, [](const Battlefield& row) { return row.matchRuleId == 4; });
}

bool BattleKinds::IsNewbieBattlefield(int32_t battleId)
{
    return Is(battleId, [](const Battlefield& row) { return row.missiongoalisOpen == 1; });
}

bool BattleKinds::IsPlotBattlefield(int32_t battleId)
{
    return Is(battleId, [](const Battlefield& row) { return row.missiongoalisOpen == 2; });
}

bool BattleKinds::IsInPersonalBattle()
{
    // Not the opposite of IsInGangBattle: both are false when the tables don't know the
    // battlefield.
    return Is(CurrentBattle::Id(), [](const Battlefield& row) { return row.memberType == Battlefield::Personal; });
}

bool BattleKinds::IsInGangBattle()
{
    return Is(CurrentBattle::Id(), [](const Battlefield& row) { return row.memberType == Battlefield::Alliances; });
}
