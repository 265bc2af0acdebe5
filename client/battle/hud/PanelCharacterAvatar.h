#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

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
