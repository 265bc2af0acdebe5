#pragma once

#include "client/events/calendar/PanelActivityCalendarDayItem.h"
#include "toolkit/widgets/List.h"

#include <map>

// The page of the lobby's activities from about today to the end of the month: a column for each day, and a bar for
// each activity.
class PanelActivityCalendar : public SkeinPanel {
public:
    Ref<ui::Text> GMonthTitle;
    Ref<ui::List> GItemList;
    Ref<ui::Container> GBtnParentCom;

protected:
    void Start() override;
    void UpdateView() override;

private:
    void ShowDays(const ServerDate& first, const ServerDate& last);
    void ShowActivities(const ServerDate& first, const ServerDate& last);

    std::map<int32_t, Ref<PanelActivityCalendarDayItem>> _dayList;
};
