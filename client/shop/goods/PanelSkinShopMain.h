/*
 * A goods shop that asks for list 3 and finds balances its own way.
 */
#pragma once

#include "client/shop/goods/PanelGoodsShopMain.h"

// Skins of units.
class PanelSkinShopMain : public PanelGoodsShopMain {
protected:
    int32_t ShopType() const override { return 3; }
    int32_t BalanceFor(const ShopItemBean& item) const override;
};
