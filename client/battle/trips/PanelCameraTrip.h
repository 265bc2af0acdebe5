#pragma once

#include "client/ui/panels/SkeinPanel.h"

// Over everything while the camera goes its own way. A tap leads back.
class PanelCameraTrip : public SkeinPanel {
public:
    void OnSkipClick(ui::Event& event);
};
