#pragma once

#include "client/shop/offers/ShopPage.h"
#include "toolkit/widgets/List.h"

// Gift bags of which the player chooses a part.
class PanelShopCustomGiftMain : public ShopPage {
public:
    Ref<ui::List> GItemList;

protected:
    // What it has learnt stands until something is bought.
    void OnEnable() override
    {
        if (!Catalogue::IsReady()) ShopPage::OnEnable();
    }
    void UpdateView() override;
};
