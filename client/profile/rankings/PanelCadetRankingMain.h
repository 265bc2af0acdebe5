#pragma once

#include "client/profile/rankings/Places.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/ranklist.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/ProgressBar.h"

// New players are ranked apart for some days. Below the list the player's own standing, and the reward for it, which
// can be claimed when these days are over.
class PanelCadetRankingMain : public SkeinPanel {
public:
    Ref<ui::List> GItemList;
    Ref<ui::Text> GRankText, GCurRankValueText, GNextRankValueText, GDaysText;
    Ref<ui::Button> GCurLevelBtn, GNextLevelBtn;
    Ref<ui::ProgressBar> GRankProgress;
    void OnGetRewardClick(ui::Event& event);
    void OnCurLevelRewardClick(ui::Event& event);
    void OnNextLevelRewardClick(ui::Event& event);

protected:
    void Start() override;
    // The ranking may have changed while another page was shown.
    void OnEnable() override;
    void UpdateView() override;

private:
    void RequestRanklist();
    void OnLobbyRoleRanklistRep(const LobbyRoleRanklistRep::Data& reply);
    void ShowStanding();
    void ShowLevels();
    void ShowTime();

    Places<RoleRankListBean> _places;
    int32_t _selfRankPosition = 0;
    RoleRankListBean _selfRankInfo;
    int32_t _days = 0;
};
