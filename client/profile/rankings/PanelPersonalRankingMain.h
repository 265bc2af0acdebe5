#pragma once

#include "client/profile/rankings/Places.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/ranklist.h"
#include "toolkit/widgets/List.h"

// All players by their battle score, and the player's own place.
class PanelPersonalRankingMain : public SkeinPanel {
public:
    Ref<ui::List> GItemList;
    Ref<ui::Component> GMyInfoCom;

protected:
    void Start() override;
    // The ranking may have changed while another page was shown.
    void OnEnable() override;
    void UpdateView() override;

private:
    void RequestRanklist();
    void OnLobbyRoleRanklistRep(const LobbyRoleRanklistRep::Data& reply);

    Places<RoleRankListBean> _places;
    int32_t _selfRankPosition = 0;
    Shared<RoleRankListBean> _selfRankInfo;
};
