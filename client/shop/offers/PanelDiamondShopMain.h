#pragma once

#include "client/shop/offers/ShopPage.h"
#include "toolkit/widgets/List.h"

// Gems for money: a tap on a price buys.
class PanelDiamondShopMain : public ShopPage {
public:
    Ref<ui::List> GItemList;

protected:
    // What it has learnt stands until something is bought.
    void OnEnable() override
    {
        if (!Catalogue::IsReady()) ShopPage::OnEnable();
    }
    bool SellsQueue() const override { return true; }
    void UpdateView() override;
};
