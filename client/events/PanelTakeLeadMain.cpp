#include "client/events/PanelTakeLeadMain.h"

#include "client/core/texts/Localization.h"
#include "client/shop/GemShop.h"
#include "client/ui/goods/RewardIcons.h"
#include "config/tables/shop.h"

PANEL(PanelTakeLeadMain, nodes(GItemList, BuyBtn), clicks(OnBuyItemClick));

void PanelTakeLeadMain::Start()
{
    PayManager::CatalogueChanged().Add(this, [this] { TryUpdateView(); }); // the store may be slow to tell the price
    SetStart();
}

void PanelTakeLeadMain::SetData(PanelEvents::Gifts gifts, int32_t)
{
    if (gifts.empty()) return; // it has ended: the page stays as it is
    _itemBean = gifts.front();
    SkeinPanel::SetData();
}

void PanelTakeLeadMain::UpdateView()
{
    if (const auto* newest = PayManager::MapGemItemBean.Get(_itemBean->itemId)) _itemBean = *newest;
    const LobbyGiftbag* row = GemShop::GetGiftBag(*_itemBean);
    const bool isForSale = row && _itemBean->buyCount < row->limitSingleCount;
    ShowRewards(GItemList, GemShop::GetGoods(*_itemBean));
    const std::string price = GemShop::PriceText(*_itemBean);
    BuyBtn->SetText(isForSale ? price : Localization::Get("PayStore_Bought"));
    BuyBtn->SetEnabled(isForSale && !price.empty());
}

void PanelTakeLeadMain::OnBuyItemClick(ui::Event&)
{
    GemShop::Buy(_itemBean, Ref(this), [this] { UpdateView(); });
}
