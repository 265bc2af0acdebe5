#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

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
