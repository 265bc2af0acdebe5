#pragma once

#include "client/session/player/PlayerManager.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Text.h"

// Tells what a higher level on the battlefield is good for.
class PanelBattleLevelUpMain : public SkeinPanel {
public:
    Ref<ui::Text> GTitleLevel;
    Ref<ui::Text> GOldMaxArmyText, GCurMaxArmyText;
    Ref<ui::Text> GOldMaxLeaderPowerText, GCurMaxLeaderPowerText;
    Ref<ui::Text> GOldLevelText, GCurLevelText;
    Ref<ui::Button> GSaveBtn; // not again
    void OnCloseClick(ui::Event& event);

    // Opens it as soon as nothing covers the screen, unless the battlefield or the player wants none.
    static void AutoShowPanel(const PlayerManager::LevelUp& change);
    void SetData(const PlayerManager::LevelUp& change);

protected:
    void UpdateView() override;

private:
    PlayerManager::LevelUp _change{};
};
