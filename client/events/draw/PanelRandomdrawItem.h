#pragma once

#include "client/ui/SkeinPanel.h"
#include "toolkit/Loader.h"
#include "toolkit/Text.h"

namespace qv {
struct RandomGoods;
}

// A prize of the pool, and how many of it are left.
class PanelRandomdrawItem : public SkeinPanel {
public:
    Ref<ui::Loader> GGoodsLoader;
    Ref<ui::Text> GLeftCountText;

    void SetData(const RandomGoods& prize, int32_t leftCount);
};
