#pragma once

#include "client/events/ActivityPage.h"

// The comeback activity: players who have been away return with the code of one who has stayed, and both have tasks.
class PanelComebackMain : public ActivityPage {
public:
    Ref<ui::Text> GTitleText, GTimeText;
    Ref<ui::Container> Tab0, Tab1; // whoever returns, whoever invites
    void OnShowDescClick(ui::Event& event);

protected:
    void UpdateView() override;
};
