/*
 * Lists the months from the current one to the last in the calendar table, then scrolls to today.
 * UpdateView reads the battles once and hands the same list to every month item. The scroll waits
 * for a timer, because it measures where the day stands on the stage.
 */
#include "client/events/calendar/PanelBattleCalendar.h"

#include "client/core/ConfigSets.h"
#include "client/events/calendar/PanelBattleCalendarMonthItem.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/activity.h"

#include <algorithm>

PANEL(PanelBattleCalendar, nodes(GItemList), controllers(HasPlan));

void PanelBattleCalendar::Start()
{
    SetData();
    SetStart();
}

ServerDate PanelBattleCalendar::LastMonth()
{
    ServerDate last;
    // Each row counts as the first of its month. The loop in UpdateView steps by firsts too, so
    // its comparison still includes the last month.
    for (const auto& row : Config<TActivityBattlefieldCalendar>()._data)
        last = std::max(last, {row.year, row.month, 1});
    return last;
}

void PanelBattleCalendar::UpdateView()
{
    const ServerDate today = ServerDate::Today(), last = LastMonth();
    const PlannedBattle::List battles = PlannedBattle::All();
    GItemList->ReturnItems();
    for (ServerDate month{today.year, today.month, 1}; month <= last;) {
        SkeinManager::GListAddItemFromPool<PanelBattleCalendarMonthItem>(GItemList)->SetData(month, battles);
        // December leads to January of the next year: 2024/12 is followed by 2025/1.
        month = month.month == 12 ? ServerDate{month.year + 1, 1, 1} : ServerDate{month.year, month.month + 1, 1};
    }
    SetPage("HasPlan", GItemList->CountChildren() > 0);
    constexpr double UntilTheDaysStand = 0.2;
    _scrolling = After(UntilTheDaysStand, [this] { ScrollToToday(); });
}

// Unless the first screen has it.
void PanelBattleCalendar::ScrollToToday()
{
    const Ref<ui::Node> month = GItemList->GetChild(0);
    // The list is empty when the plan ends before the current month.
    if (!month) return;
    const Ref<ui::Node> today = month->Owner().Get<PanelBattleCalendarMonthItem>()->GetDay(ServerDate::Today().day);
    const Vector2 top = month->FromStage(today->ToStage({}));
    ui::Scroll& scroll = *GItemList->GetScroll();
    // The current month is the first item, so a place inside it serves as the scroll position. In
    // a view 1000 high, a day 120 high at 800 ends at 920 and nothing moves; at 900 it would end
    // at 1020, so the list scrolls to 900.
    if (top.y + today->GetHeight() > scroll.GetViewSize().y) scroll.SetPosition({0, top.y});
}
