/*
 * Builds the grid of a month: blank cells up to the weekday of the first, then a cell for each day
 * with the battles that On picks for it. GetDay skips the same number of blanks, so both must go
 * by BlankPlaces.
 */
#include "client/events/calendar/PanelBattleCalendarMonthItem.h"

#include "client/events/calendar/CalendarTexts.h"
#include "client/events/calendar/PanelBattleCalendarDayItem.h"
#include "client/ui/panels/SkeinTools.h"

PANEL(PanelBattleCalendarMonthItem, nodes(GMonthText, GItemList));

void PanelBattleCalendarMonthItem::SetData(const ServerDate& month, const PlannedBattle::List& planned)
{
    _month = month;
    _battles = planned;
    SkeinPanel::SetData();
}

void PanelBattleCalendarMonthItem::UpdateView()
{
    GMonthText->SetText(CalendarTexts::Month(_month.month));
    const auto add = [this] { return SkeinManager::GListAddItemFromPool<PanelBattleCalendarDayItem>(GItemList); };
    GItemList->ReturnItems();
    // If the first is a Wednesday, three blanks precede it, and day 1 is child 3.
    for (int32_t i = 0; i < BlankPlaces(); i++)
        add()->SetEmpty();
    for (ServerDate day{_month.year, _month.month, 1}; day.day <= _month.DaysInMonth(); day.day++)
        add()->SetData(day, PlannedBattle::On(day, _battles));
}
