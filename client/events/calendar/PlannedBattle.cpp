/*
 * Turns calendar rows into battles with readable times, picks those of a day, and looks up the
 * bonus for a first victory. The entries point to table rows, so they hold only as long as those
 * rows stay where they are.
 */
#include "client/events/calendar/PlannedBattle.h"

#include "client/core/ConfigSets.h"
#include "config/tables/activity.h"
#include "config/tables/battlefield.h"
#include "config/tables/battlefield_reward.h"

#include <algorithm>

PlannedBattle::List PlannedBattle::All()
{
    List all;
    // A row whose times give no span is left out; one whose battlefield is unknown stays in the
    // list.
    for (const auto& row : Config<TActivityBattlefieldCalendar>()._data)
        if (const auto span = Span::Read(row.startTime(), row.endTime()))
            all.push_back({&row, Config<TBattlefield>().Get(row.battlefieldId), *span});
    return all;
}

PlannedBattle::List PlannedBattle::On(const ServerDate& day, const List& all)
{
    List found;
    std::ranges::copy_if(all, std::back_inserter(found),
                         [&day](const PlannedBattle& each) { return each.span.Touches(day, day); });
    return found;
}

int32_t PlannedBattle::FirstWin() const
{
    const BattlefieldFirstWin* bonus = Config<TBattlefieldFirstWin>().Get(row->firstWin);
    return bonus ? bonus->multiple : 0;
}
