#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"

// Goods that a place in a ranking earns.
class PanelRankActiveRewardItem : public SkeinPanel {
public:
    Ref<ui::Loader> Goods;

    // The state is a page: ahead, taken or ready.
    void SetData(int32_t goodId, int32_t num, int32_t state);

protected:
    void UpdateView() override;

private:
    int32_t _goodId = 0, _goodNum = 0, _getState = 0;
};
