#pragma once

#include "client/ui/goods/PanelTaskComplete.h"

// The same above a battle, which goes on below it and takes the taps beside it. The last goal's reward ends the battle,
// so who wants to go on can put it off.
class PanelGoalReached : public PanelTaskComplete {
public:
    std::function<void()> OnPutOff;
    void OnCloseClick(ui::Event&)
    {
        OnPutOff();
        Close();
    }
    // Presses the button that puts it off.
    bool TakeBackKey() override { return false; }
};
