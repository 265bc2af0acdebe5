#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/battle_history.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// A battle of the past, or one that goes on.
class PanelBattlefieldHistoryItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;
    Ref<ui::Text> GNameText, GIdText, GTimeText, GNumberText, GTypeText;
    void OnShowDetailBtnClick(ui::Event&) { _detailClickCallback(); }

    // `detail` opens the result.
    void SetData(const Shared<BattlefieldHistoryCard>& card, std::function<void()> detail);
    // One that the player can fetch. A battle that still runs has none yet.
    static bool HasReward(const BattlefieldHistoryCard& card);

protected:
    void UpdateView() override;

private:
    Shared<BattlefieldHistoryCard> _historyInfo;
    std::function<void()> _detailClickCallback;
};
