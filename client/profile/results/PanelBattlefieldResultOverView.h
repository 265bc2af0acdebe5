/*
 * Declares the panel that shows ranks, incomes and the reward of one battle. SetData must come
 * first, since UpdateView and its two helpers work from the result it keeps.
 */
#pragma once

#include "client/profile/results/BattlefieldResult.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// The ranks and what they have brought, with the reward.
class PanelBattlefieldResultOverView : public SkeinPanel {
public:
    Ref<ui::Text> PersonalRankLabel, PersonalPointsLabel;
    Ref<ui::Text> FirstWinText;
    Ref<ui::Text> PersonalExpLabel, PersonalMoneyLabel, PersonalScoreLabel;
    Ref<ui::Container> GangInfoCom;
    Ref<ui::Text> GangRankLabel, GangScoreLabel, GangExpLabel, GangRecordLabel, GangCupLabel;
    Ref<ui::List> RewardItemList;

    void OnReceiveClick(ui::Event& event);

    void SetData(const Shared<BattlefieldResult>& result);

protected:
    void UpdateView() override;

private:
    void ShowGang();
    void ShowReward();

    // Shared, not copied: collecting the reward changes its state for every holder.
    Shared<BattlefieldResult> _data;
};
