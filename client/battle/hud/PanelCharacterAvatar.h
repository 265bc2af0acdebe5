#pragma once

#include "client/ui/SkeinPanel.h"
#include "toolkit/Loader.h"
#include "toolkit/ProgressBar.h"
#include "toolkit/Text.h"

// The player's head, and the level on this battlefield.
class PanelCharacterAvatar : public SkeinPanel {
public:
    Ref<ui::Loader> Icon;
    Ref<ui::Text> LbRank;
    Ref<ui::ProgressBar> LevelBar;

protected:
    void Start() override;
    void UpdateView() override;
};
