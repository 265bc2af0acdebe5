/*
 * Declares the window that the battle screen opens for the daily reward and fills through SetData
 * right after creating it.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/battlefield.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// The player's rank of yesterday, and the reward for it.
class PanelDailyRewardMain : public SkeinPanel {
public:
    Ref<ui::Text> GTimeText, GRankValueText, GRankChangedText, GScoreValueText, GScoreChangedText;
    Ref<ui::List> GRewardList;
    void OnGetRewardClick(ui::Event& event);
    void OnRankClick(ui::Event& event);
    void OnCloseClick(ui::Event& event);

    void SetData(const BattlefiledDayRewardRes::Data& data);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void ShowChange(const char* controller, const Ref<ui::Text>& text, int32_t change) const;
    void CloseReward();

    // A copy of the reply, since drawing and the button for the reward need it after SetData has
    // returned.
    BattlefiledDayRewardRes::Data _data;
};
