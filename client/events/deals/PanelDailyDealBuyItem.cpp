/*
 * Shows one gift bag with its goods, discount and price, and redraws from what SetData has stored.
 */
#include "client/events/deals/PanelDailyDealBuyItem.h"

#include "client/core/ConfigSets.h"
#include "client/events/deals/DailyDeals.h"
#include "client/shop/pay/Catalogue.h"
#include "client/ui/goods/RewardIcons.h"
#include "config/tables/shop.h"

PANEL(PanelDailyDealBuyItem, nodes(GNameText, GItemList, GBuyBtn, GDiscountText), clicks(OnBuyClick),
      controllers(PayBTN_state));

void PanelDailyDealBuyItem::SetData(const ComboGiftbag& combo, bool isBuy, std::function<void()> buy)
{
    _comboGiftbagConfig = &combo;
    _isBuy = isBuy;
    _buyCallback = std::move(buy);
    SkeinPanel::SetData();
}

void PanelDailyDealBuyItem::UpdateView()
{
    const LobbyGiftbag* bag = DailyDeals::GetBag(*_comboGiftbagConfig);
    const Shared<GemItemBean> item = DailyDeals::GetItem(*_comboGiftbagConfig);
    const PayPrototype* row = item ? Config<TPayPrototype>().Get(item->itemId) : nullptr;
    // The name of the pay row goes first, then that of the first bag. With neither, the name is
    // empty.
    GNameText->SetText(row ? row->name() : bag ? bag->name() : "");
    ShowRewards(GItemList, DailyDeals::GetRewards(*_comboGiftbagConfig));
    GDiscountText->SetText(_comboGiftbagConfig->discount());
    // Bought goes before the store's state: a bag already bought shows "bought" even when the
    // store has no item for it.
    SetPage("PayBTN_state", _isBuy ? "bought" : item ? "open" : "none");
    if (item) GBuyBtn->SetText(Catalogue::PriceText(*item));
}
