/*
 * Lays out the rest of the month as columns of days with bars across them. UpdateView picks the
 * range; ShowDays must run before ShowActivities, which takes its places from the columns in
 * _dayList.
 */
#include "client/events/calendar/PanelActivityCalendar.h"

#include "client/events/calendar/CalendarTexts.h"
#include "client/events/calendar/PanelActivityCalendarBtnItem.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/activity.h"

#include <algorithm>

PANEL(PanelActivityCalendar, nodes(GMonthTitle, GItemList, GBtnParentCom));

void PanelActivityCalendar::Start()
{
    SetData();
    SetStart();
}

// From two days before today, and at least the last seven days of the month.
void PanelActivityCalendar::UpdateView()
{
    const ServerDate today = ServerDate::Today();
    ServerDate first = today, last = today;
    last.day = today.DaysInMonth();
    constexpr int32_t Week = 7;
    // In a month of 31 days, the 28th leaves 4 days, so the range starts on the 25th. On the 10th
    // it starts on the 8th, and on the 1st std::max keeps it at 1.
    const bool isLastWeek = last.day - today.day + 1 < Week;
    first.day = isLastWeek ? last.day - Week + 1 : std::max(1, today.day - 2);
    GMonthTitle->SetText(CalendarTexts::Month(today.month));
    ShowDays(first, last);
    ShowActivities(first, last);
}

void PanelActivityCalendar::ShowDays(const ServerDate& first, const ServerDate& last)
{
    GItemList->ReturnItems();
    _dayList.clear();
    // The range stays within one month, so counting up the day is enough and the day alone serves
    // as key.
    for (ServerDate day = first; day <= last; day.day++) {
        const auto column = SkeinManager::GListAddItemFromPool<PanelActivityCalendarDayItem>(GItemList);
        column->SetData(day);
        _dayList[day.day] = column;
    }
}

void PanelActivityCalendar::ShowActivities(const ServerDate& first, const ServerDate& last)
{
    while (GBtnParentCom->CountChildren() > 0)
        GBtnParentCom->GetChild(0)->Destroy();
    for (const LobbyActivity& activity : LobbyActivity::Between(first, last)) {
        // An activity that began earlier or ends later is cut to the range. Between returns only
        // those that touch it, so both days have a column.
        const auto from = _dayList[std::max(first, activity.span.FirstDay()).day];
        const auto to = _dayList[std::min(last, activity.span.LastDay()).day];
        // A showRow for which the column has no row gives no bar.
        const Ref<ui::Node> row = from->GetRow(activity.row->showRow);
        if (!row) continue;
        const auto bar = SkeinTools::CreateGComponentWithScript<PanelActivityCalendarBtnItem>(GBtnParentCom);
        // From the left edge of the first day to the right edge of the last, so an activity of one
        // day is one column wide.
        const float begin = from->Panel->GetX(), end = to->Panel->GetX() + to->Panel->GetWidth();
        bar->Panel->SetSize({end - begin, row->GetHeight()});
        bar->Panel->SetPlace({begin, row->GetY()});
        bar->SetData(activity);
    }
}
