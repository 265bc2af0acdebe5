#pragma once

#include "client/shop/goods/PanelGoodsShopMain.h"

// What is sold for the points of the battle pass.
class PanelBattlePassGoodsShopMain : public PanelGoodsShopMain {
protected:
    int32_t ShopType() const override { return 4; }
};
