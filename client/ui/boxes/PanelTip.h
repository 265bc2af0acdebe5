#pragma once

#include "client/ui/panels/SkeinPanel.h"

// Base of the small boxes that tell about something on the screen, next to it. A tap anywhere closes them.
class PanelTip : public SkeinPanel {
public:
    Ref<ui::Container> Bg; // the box
    void OnCloseClick(ui::Event&) { Close(); }

protected:
    // From the middle of the target to where there is room.
    void PlaceAt(const Ref<ui::Container>& target);
};
