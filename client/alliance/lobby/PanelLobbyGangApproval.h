#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/gang_join.h"
#include "toolkit/widgets/List.h"

// Who wants to come into the player's alliance. The list is asked for anew after each decision.
class PanelLobbyGangApproval : public SkeinPanel {
public:
    Ref<ui::List> ItemList;

    // Somebody waits.
    bool HasRed() const { return _gangApprovalData && !_gangApprovalData->memberApplys.empty(); }
    // The alliance has a new member.
    Signal<> OnChanged;

protected:
    void OnEnable() override;
    void UpdateView() override;

private:
    void OnLobbyGangApprovalInfoReq();
    void OnLobbyGangApprovalInfoRep(const LobbyGangApprovalInfoRep::Data& reply);
    void SendApprovalProtocol(bool isAgree, int64_t id);

    Shared<LobbyGangApprovalInfoRep::Data> _gangApprovalData;
};
