/*
 * Sells a single gift bag: SetData picks it, UpdateView shows its goods and price, and a finished
 * purchase through GemShop draws the page again.
 */
#include "client/events/PanelTakeLeadMain.h"

#include "client/core/texts/Localization.h"
#include "client/shop/pay/Catalogue.h"
#include "client/shop/pay/GemShop.h"
#include "client/ui/goods/RewardIcons.h"
#include "config/tables/shop.h"

PANEL(PanelTakeLeadMain, nodes(GItemList, BuyBtn), clicks(OnBuyItemClick));

void PanelTakeLeadMain::Start()
{
    Catalogue::Changed().Add(this, [this] { TryUpdateView(); }); // the store may be slow to tell the price
    SetStart();
}

void PanelTakeLeadMain::SetData(PanelEvents::Gifts gifts)
{
    // Only the first bag is used, and the list must not be empty.
    _itemBean = gifts.front();
    SkeinPanel::SetData();
}

void PanelTakeLeadMain::UpdateView()
{
    // With a limit of 1 and a buyCount of 1 the bag is sold out.
    const bool isForSale = _itemBean->buyCount < Catalogue::GetGiftBag(*_itemBean)->limitSingleCount;
    ShowRewards(GItemList, Catalogue::GetGoods(*_itemBean));
    const std::string price = Catalogue::PriceText(*_itemBean);
    BuyBtn->SetText(isForSale ? price : Localization::Get("PayStore_Bought"));
    // An empty price means that the store has not told it yet, so buying waits for
    // Catalogue::Changed.
    BuyBtn->SetEnabled(isForSale && !price.empty());
}

void PanelTakeLeadMain::OnBuyItemClick(ui::Event&)
{
    GemShop::Buy(_itemBean, Ref(this), [this] { UpdateView(); });
}
