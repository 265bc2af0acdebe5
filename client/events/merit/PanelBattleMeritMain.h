#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/role_activity.h"
#include "toolkit/widgets/Graph.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// What the player earns in battles each day: what counts, how much it is so far, and the rewards on the way.
class PanelBattleMeritMain : public SkeinPanel {
public:
    Ref<ui::List> GTaskItemList, GRewardNodeItemList;
    Ref<ui::Text> GCurMeritText, GResetTimeText;
    Ref<ui::Graph> GEffectGraph;
    void OnCloseClick(ui::Event&) { Close(); }

protected:
    void Start() override;
    void UpdateView() override;

private:
    void Request();
    void OnLobbyActivityPageInfoRes(const LobbyActivityPageInfoRes::Data& reply);
    void ShowResetTime();
    void CreateRewardNodeList();
    void RewardClickCallback();
    void OnLobbyRoleActivityRewardRep(const LobbyRoleActivityRewardRep::Data& reply);

    Shared<ActivityData> _activity;
};
