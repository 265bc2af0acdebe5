#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// A tab of the officers' plans. The first is the battle itself. A locked one offers to open the next plan.
class PanelFightConfigTabItem : public SkeinPanel {
public:
    Ref<ui::Text> GTitleText;
    Ref<ui::Button> GLockBtn;
    void OnChangeItemClick(ui::Event& event);
    void OnUnlockClick(ui::Event& event);

    // `itemNum`: how many items the player has that open a plan.
    void SetData(int32_t index, bool isLock, bool isSelected, int32_t itemNum,
                 std::function<void(int32_t)> clickCallback, std::function<void()> openPlan);

protected:
    void UpdateView() override;

private:
    int32_t _index = 0, _itemNum = 0;
    bool _isLock = false, _isSelected = false;
    std::function<void(int32_t)> _clickCallback;
    std::function<void()> _openPlan;
};
