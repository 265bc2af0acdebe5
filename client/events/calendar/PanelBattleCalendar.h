#pragma once

#include "client/core/time/ServerDate.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"

// The page that tells which battlefields are open when: from this month to the last one that is planned.
class PanelBattleCalendar : public SkeinPanel {
public:
    Ref<ui::List> GItemList;

protected:
    void Start() override;
    void UpdateView() override;

private:
    static ServerDate LastMonth();
    void ScrollToToday();

    Timer _scrolling;
};
