#pragma once

#include "client/events/calendar/PlannedBattle.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Text.h"

// A day in the calendar of battles, with the first battlefields that are open; a tap tells all of them.
class PanelBattleCalendarDayItem : public SkeinPanel {
public:
    Ref<ui::Text> GDayNumText, GRow1, GRow2, GRow3, GRow4, GWin1, GWin2, GWin3, GWin4;
    void OnDetailClick(ui::Event& event);

    void SetData(const ServerDate& day, PlannedBattle::List battles);
    // A place before the month's first day.
    void SetEmpty();

protected:
    void UpdateView() override;

private:
    ServerDate _day; // 0 for an empty place
    PlannedBattle::List _showBattlefieldList;
};
