/*
 * Declares the ladder page, which keeps the last server reply in its fields so that a claim can
 * redraw the player's part without another request for the list.
 */
#pragma once

#include "client/profile/ladder/RankActiveStateItem.h"
#include "client/profile/ladder/RankRewardItem.h"
#include "client/profile/rankings/Places.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/ranklist.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// The ladder as it stands, with the player's place and what there is for it when the season is over.
class PanelTiantiRankMain : public SkeinPanel {
public:
    Ref<ui::List> GItemList, GRewardItemList;
    Ref<ui::Text> GTimeText, GScoreText, GRankingText;
    void OnDescClick(ui::Event& event);
    void OnReceiveRewardClick(ui::Event& event);
    void OnMoreRewardsClick(ui::Event& event);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnLobbyRoleScoreIncreaseRanklistRep(const LobbyRoleScoreIncreaseRanklistRep::Data& reply);
    void OnLobbyRoleActivityRankRewardRep(const LobbyRoleActivityRankRewardRep::Data& reply);
    void ShowState();
    void ShowOwn();

    Places<RoleScoreIncreaseRankListBean> _places;
    // Below 1 means no place, which is also what holds until the first reply.
    int32_t _selfRankPosition = -1;
    int32_t _selfScore = 0;
    // As the server sends it; 2 means the reward has been taken.
    int32_t _claimState = 0;
    RankActiveStateItem _activity{RankActiveStateItem::SeaSonRank};
    // Filled in Start. RankRewardItem::Find returns pointers into it, so they must not outlive a
    // change.
    std::vector<RankRewardItem> _rewards;
};
