#pragma once

#include "client/shop/goods/PanelGoodsShopMain.h"

// What is sold during an activity, with the time until its end.
class PanelActivityGoodsShopMain : public PanelGoodsShopMain {
public:
    Ref<ui::Text> CloseTime;

protected:
    int32_t ShopType() const override { return 5; }
    void UpdateView() override;
};
