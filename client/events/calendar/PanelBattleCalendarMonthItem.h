#pragma once

#include "client/events/calendar/PlannedBattle.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// A month in the calendar of battles, in weeks from Sunday on.
class PanelBattleCalendarMonthItem : public SkeinPanel {
public:
    Ref<ui::Text> GMonthText;
    Ref<ui::List> GItemList;

    // Of the month, any day.
    void SetData(const ServerDate& month, const PlannedBattle::List& battles);
    // The place of a day, once the month is shown.
    Ref<ui::Node> GetDay(int32_t day) const { return GItemList->GetChild(BlankPlaces() + day - 1); }

protected:
    void UpdateView() override;

private:
    int32_t BlankPlaces() const { return ServerDate{_month.year, _month.month, 1}.Weekday(); }

    ServerDate _month;
    PlannedBattle::List _battles;
};
