#pragma once

#include "client/ui/panels/SkeinPanel.h"

// The ways out of a battle: for good, to another area, or to the lobby for a while.
class PanelSituationLeaveBattle : public SkeinPanel {
public:
    void OnLeaveBattleClick(ui::Event& event);
    void OnSelectAreaClick(ui::Event& event);
    void OnReturnLobbyClick(ui::Event& event);
    void OnCloseClick(ui::Event& event);

private:
    void OnIntoBattleConfirm(bool leaves);
};
