#pragma once

#include "client/ui/panels/SkeinPanel.h"

#include <functional>

// Asks whether the player really gives the battle up. It stays until the server has decided.
class PanelSituationLeaveBattleTip : public SkeinPanel {
public:
    void OnYesClick(ui::Event& event);
    void OnNoClick(ui::Event& event);

    void SetData(std::function<void(bool leaves)> callback) { _callback = std::move(callback); }

private:
    std::function<void(bool leaves)> _callback;
};
