#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/area.h"
#include "protocol/messages/ls/battlefield.h"
#include "toolkit/widgets/Button.h"

// The ways out of a battle: for good, to another area, or to the lobby for a while.
class PanelSituationLeaveBattle : public SkeinPanel {
public:
    Ref<ui::Button> GAreaBtn;
    void OnLeaveBattleClick(ui::Event& event);
    void OnSelectAreaClick(ui::Event& event);
    void OnReturnLobbyClick(ui::Event& event);
    void OnCloseClick(ui::Event& event);

protected:
    void OnCreate() override;
    void Start() override;

private:
    void OnAreaCheckRep(const AreaCheckRep::Data& reply);
    void OnAreaJoinRep(const AreaJoinRep::Data& reply);
    void OnIntoBattleConfirm(bool leaves);
};
