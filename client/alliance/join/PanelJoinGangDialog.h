#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/login.h"

// Whoever is in no alliance is asked: join one, or found one? Hidden until the lobby has said that this is still so.
class PanelJoinGangDialog : public SkeinPanel {
public:
    void OnJoinGangClick(ui::Event& event);
    void OnCreatGangClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

protected:
    void Start() override;

private:
    void OnLobbySynRoleInfoRep(const LobbySynRoleInfoRep::Data& role);
};
