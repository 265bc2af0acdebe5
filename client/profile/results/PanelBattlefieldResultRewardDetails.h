#pragma once

#include "client/profile/results/BattlefieldResult.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// What makes up the income of the player, and on an alliance's battlefield that of the alliance.
class PanelBattlefieldResultRewardDetails : public SkeinPanel {
public:
    Ref<ui::List> RewardItemList, GangRewardItemList;

    void SetData(const Shared<BattlefieldResult>& result);

protected:
    void UpdateView() override;

private:
    Shared<BattlefieldResult> _data;
};

// One kind of income: the page of "iconState" tells which.
class PanelBattlefieldResultPersonalItem : public SkeinPanel {
public:
    Ref<ui::Text> PersonalRankLabel, PersonalScoreLabel, WinLoseIncomeLabel, TotalIncomeLabel;

    void SetData(const LobbyPrivateIncomeBean& income, int32_t kind);

protected:
    void UpdateView() override;

private:
    LobbyPrivateIncomeBean _data;
    int32_t _incometype = 0;
};

class PanelBattlefieldResultGangItem : public SkeinPanel {
public:
    Ref<ui::Text> PersonalRankLabel, TotalIncomeLabel;

    void SetData(const LobbyGangIncomeBean& income, int32_t kind);

protected:
    void UpdateView() override;

private:
    LobbyGangIncomeBean _data;
    int32_t _incometype = 0;
};
