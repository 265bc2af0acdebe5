#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"

// A reward of an activity pass.
class PanelActivityPassRewardItemGood : public SkeinPanel {
public:
    Ref<ui::Loader> Goods;

    // The state is a page of "get".
    void SetData(int32_t goodId, int32_t goodNum, int32_t getState, bool needShowTip);

protected:
    void UpdateView() override;

private:
    int32_t _goodId = 0, _goodNum = 0, _getState = 0;
    bool needShowTip = false;
};
