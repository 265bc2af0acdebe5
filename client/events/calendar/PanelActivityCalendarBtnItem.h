#pragma once

#include "client/events/calendar/LobbyActivity.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"

// The bar of an activity over the days on which it goes on.
class PanelActivityCalendarBtnItem : public SkeinPanel {
public:
    Ref<ui::Button> GOperateBtn;
    void OnBtnClick(ui::Event& event);

    void SetData(const LobbyActivity& activity);

protected:
    void UpdateView() override;

private:
    LobbyActivity _activity;
};
