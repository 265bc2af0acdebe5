#include "client/events/calendar/PlannedBattle.h"

#include "client/core/loading/ResourceLoader.h"
#include "config/tables/activity.h"
#include "config/tables/battlefield.h"
#include "config/tables/battlefield_reward.h"

#include <algorithm>

PlannedBattle::List PlannedBattle::All()
{
    List all;
    for (const auto& row : ResourceLoader::GetConfig<TActivityBattlefieldCalendar>()._data)
        if (const auto span = Span::Read(row.startTime(), row.endTime()))
            all.push_back({&row, ResourceLoader::GetConfig<TBattlefield>().Get(row.battlefieldId), *span});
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
    const BattlefieldFirstWin* bonus = ResourceLoader::GetConfig<TBattlefieldFirstWin>().Get(row->firstWin);
    return bonus ? bonus->multiple : 0;
}
