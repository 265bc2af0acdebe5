#pragma once

#include "client/profile/rankings/Places.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/ranklist.h"
#include "toolkit/widgets/List.h"

// All alliances by their battle score, and the place of the player's own.
class PanelLeagueRankingMain : public SkeinPanel {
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
    void OnLobbyGangRanklistRep(const LobbyGangRanklistRep::Data& reply);

    Places<GangRankListBean> _places;
    int32_t _selfGangRankPosition = 0;
    Shared<GangRankListBean> _selfGangRankInfo;
};
