/*
 * Declares the popup for a day's battlefields, which holds its own day and list so that the view
 * can be filled again without the caller.
 */
#pragma once

#include "client/events/calendar/PlannedBattle.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// All battlefields that are open on a day.
class PanelBattleCalendarDayDetail : public SkeinPanel {
public:
    Ref<ui::Text> GDayTitleText;
    Ref<ui::List> GItemList;
    void OnCloseClick(ui::Event&) { Close(); }

    // The list comes by value: a caller's named list stays intact.
    void SetData(const ServerDate& day, PlannedBattle::List battles);

protected:
    void UpdateView() override;

private:
    ServerDate _day;
    PlannedBattle::List _showBattlefieldList;
};
