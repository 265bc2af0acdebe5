#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"

// The goal of the battle. It shows when a reward waits, leads the player by the hand where there is a guide, and
// reminds newcomers who do nothing.
class PanelMissionFlag : public SkeinPanel {
public:
    Ref<ui::Button> MissionButton;
    void OnMissionClick(ui::Event& event);
    void OnTipClick(ui::Event& event);

    void Update() override;

protected:
    void Start() override;
    void UpdateView() override;

private:
    bool _reminds = false; // on this battlefield, and at the player's level
    bool _hasGoal = false;
    int32_t _patience = 0; // seconds
    double _idleSince = 0;
    Vector2 _lastTouch{};
};
