#pragma once

#include "client/core/time/ServerDate.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Text.h"

// A day in the calendar of activities: a column of six places for their bars.
class PanelActivityCalendarDayItem : public SkeinPanel {
public:
    Ref<ui::Text> GWeekText, GDayText;
    Ref<ui::Node> GRow1, GRow2, GRow3, GRow4, GRow5, GRow6;

    void SetData(const ServerDate& day);
    // Counted from 1. None for a row that no calendar has.
    Ref<ui::Node> GetRow(int32_t row) const;

protected:
    void UpdateView() override;

private:
    ServerDate _day;
};
