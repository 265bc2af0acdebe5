/*
 * Describes the row that PanelBattleGift fills for each level of its pack.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/RichText.h"

namespace qv {
struct BattlefieldGiftpackageInfo;
}

// A level of a gift pack with what it gives.
class PanelBattleGiftItem : public SkeinPanel {
public:
    Ref<ui::RichText> LevelText;
    Ref<ui::List> ItemList;
    // InitData must have set the callback before a click, since calling an empty std::function
    // throws.
    void OnBtnGetClick(ui::Event&) { _ReceiveCallback(); }

    // The values are page numbers of the view, so a new order would show wrong pages.
    enum State { Below, Reached, BoughtBelow, CanGet, Taken };
    void InitData(const BattlefieldGiftpackageInfo& info, State state, int32_t playerLevel,
                  std::function<void()> receive);

protected:
    void UpdateView() override;

private:
    // Not owned by the row.
    const BattlefieldGiftpackageInfo* _giftInfo = nullptr;
    State _state = Below;
    int32_t _playerLevel = 0;
    std::function<void()> _ReceiveCallback;
};
