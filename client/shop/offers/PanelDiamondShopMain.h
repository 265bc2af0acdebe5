#pragma once

#include "client/shop/offers/ShopPage.h"
#include "toolkit/widgets/List.h"

// Gems for money: a tap on a price buys.
class PanelDiamondShopMain : public ShopPage {
public:
    Ref<ui::List> GItemList;

protected:
    bool SellsQueue() const override { return true; }
    void UpdateView() override;
};
