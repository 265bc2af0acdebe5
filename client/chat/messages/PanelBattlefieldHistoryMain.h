#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/battle_history.h"
#include "toolkit/widgets/List.h"

// The battles in which the role has taken part, the latest end first: a page of the message centre.
class PanelBattlefieldHistoryMain : public SkeinPanel {
public:
    Ref<ui::List> GItemList;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void UpdateView() override;

private:
    void RequestHistoryList();
    void DetailClickCallback(const Shared<BattlefieldHistoryCard>& card);
    void OnCollectReward(const LobbyCollectBattlefiledRewardRes::Data& reply);

    std::vector<Shared<BattlefieldHistoryCard>> _data;
    Shared<BattlefieldHistoryCard> _opened; // whose result was opened last
};
