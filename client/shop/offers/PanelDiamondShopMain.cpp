/*
 * Fills the gem page with a row for each gem product, in the order of GetSorted; a tap on a row
 * comes back to this page, which passes the chosen pack to GemShop::Buy.
 */
#include "client/shop/offers/PanelDiamondShopMain.h"

#include "client/shop/offers/PanelDiamondShopItem.h"
#include "client/shop/pay/GemShop.h"
#include "client/ui/panels/SkeinTools.h"

PANEL(PanelDiamondShopMain, nodes(GItemList), clicks(), controllers(Tips));

void PanelDiamondShopMain::UpdateView()
{
    const std::vector<Shared<GemItemBean>> items = GetSorted(Catalogue::Gem);
    SetPage("Tips", !items.empty());
    SkeinTools::SetGListData<PanelDiamondShopItem>(GItemList, items, [this](auto& row, const auto& item, int32_t) {
        row.SetData(item, [this](const Shared<GemItemBean>& chosen) { GemShop::Buy(chosen, this); });
    });
}
