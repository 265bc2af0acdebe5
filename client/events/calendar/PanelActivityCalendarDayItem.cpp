/*
 * Fills the head of a day column with weekday and date, and gives out the column's six row nodes
 * by number.
 */
#include "client/events/calendar/PanelActivityCalendarDayItem.h"

#include "client/events/calendar/CalendarTexts.h"

PANEL(PanelActivityCalendarDayItem, nodes(GWeekText, GDayText, GRow1, GRow2, GRow3, GRow4, GRow5, GRow6),
      controllers(data_state, weekendText_color));

void PanelActivityCalendarDayItem::SetData(const ServerDate& day)
{
    _day = day;
    SkeinPanel::SetData();
}

Ref<ui::Node> PanelActivityCalendarDayItem::GetRow(int32_t row) const
{
    const Ref<ui::Node> rows[] = {GRow1, GRow2, GRow3, GRow4, GRow5, GRow6};
    // Row 1 gives GRow1 and row 6 GRow6; 0 or 7 gives an empty reference, which the caller has to
    // test.
    return row >= 1 && row <= static_cast<int32_t>(std::size(rows)) ? rows[row - 1] : Ref<ui::Node>();
}

void PanelActivityCalendarDayItem::UpdateView()
{
    const int32_t weekday = _day.Weekday();
    GWeekText->SetText(CalendarTexts::Weekday(weekday));
    GDayText->SetText(std::to_string(_day.month) + "/" + std::to_string(_day.day));
    SetPage("data_state", _day == ServerDate::Today());
    // Weekday counts from Sunday as 0, so 0 and 6 are the weekend.
    SetPage("weekendText_color", weekday == 0 || weekday == 6);
}
