#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"

// A prize on the wheel.
class PanelActivitySpinRewardItem : public SkeinPanel {
public:
    Ref<ui::Loader> GItemLoader;

    void SetData(int32_t itemId, int32_t itemNum, bool isGrandPrize, bool isClaimed);
    // It is won. Gives the seconds that this takes to be seen.
    double PlayRewardAni();

protected:
    void UpdateView() override;

private:
    int32_t _itemId = 0, _itemNum = 0;
    bool _isGrandPrize = false, _isClaimed = false;
};
