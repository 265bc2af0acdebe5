#pragma once

#include "client/shop/offers/ShopPage.h"
#include "toolkit/widgets/List.h"

// Gift bags of which the player chooses a part.
class PanelShopCustomGiftMain : public ShopPage {
public:
    Ref<ui::List> GItemList;

protected:
    void UpdateView() override;
};
