#include "client/events/PanelTakeLeadMain.h"

#include "client/core/texts/Localization.h"
#include "client/shop/pay/Catalogue.h"
#include "client/shop/pay/GemShop.h"
#include "client/ui/goods/RewardIcons.h"
#include "config/tables/shop.h"

PANEL(PanelTakeLeadMain, nodes(GItemList, BuyBtn), clicks(OnBuyItemClick), controllers(offer));

void PanelTakeLeadMain::Start()
{
    Catalogue::Changed().Add(this, [this] { TryUpdateView(); }); // the store may be slow to tell the price
    SetStart();
}

void PanelTakeLeadMain::SetData(PanelEvents::Gifts gifts, int32_t)
{
    _itemBean = gifts.empty() ? nullptr : gifts.front();
    SkeinPanel::SetData();
}

void PanelTakeLeadMain::UpdateView()
{
    const LobbyGiftbag* row = _itemBean ? Catalogue::GetGiftBag(*_itemBean) : nullptr;
    const bool isOpen = Catalogue::IsOffered(row);
    SetPage("offer", isOpen ? "open" : "over");
    if (!isOpen) return;
    if (const auto* newest = Catalogue::MapGemItemBean.Get(_itemBean->itemId)) _itemBean = *newest;
    const bool isForSale = _itemBean->buyCount < row->limitSingleCount;
    ShowRewards(GItemList, Catalogue::GetGoods(*_itemBean));
    const std::string price = Catalogue::PriceText(*_itemBean);
    BuyBtn->SetText(isForSale ? price : Localization::Get("PayStore_Bought"));
    BuyBtn->SetEnabled(isForSale && !price.empty());
}

void PanelTakeLeadMain::OnBuyItemClick(ui::Event&)
{
    GemShop::Buy(_itemBean, Ref(this), [this] { UpdateView(); });
}
