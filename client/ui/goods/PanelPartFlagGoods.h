#pragma once

#include "client/ui/goods/PanelPartGoods.h"

// A reward that a first victory on a battlefield multiplies, with a badge that says so.
class PanelPartFlagGoods : public SkeinPanel {
public:
    Ref<ui::Text> FirstWinText;
    Ref<ui::Loader> GoodsLoader;

    void SetData(int32_t goodId, int32_t num, int32_t firstWinID);

protected:
    void Start() override;
    void UpdateView() override;

private:
    int32_t _goodId = 0;
    int32_t _num = 0;
    int32_t _firstWinID = 0;
    Ref<PanelPartGoods> _inner;
};
