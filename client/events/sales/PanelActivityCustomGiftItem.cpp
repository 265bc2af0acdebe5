/*
 * A gift bag card whose list holds fixed goods and places for the player to fill. Every place gets
 * the bag and a callback that redraws this card, and IsReady holds the buy button back until
 * enough goods are chosen.
 */
#include "client/events/sales/PanelActivityCustomGiftItem.h"

#include "client/events/sales/PanelActivityCustomGiftGoods.h"
#include "client/shop/pay/Catalogue.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/shop.h"

#include <algorithm>

PANEL(PanelActivityCustomGiftItem,
      nodes(GTitleText, GDescText, GPercentText, GEndTimeText, GBuyCountLimitText, GGoodsList, GBuyBtn, GBgLoader),
      clicks(OnBuyItemClick), controllers(ShowLeftTime, ShowBuyCount, HasPercent));

void PanelActivityCustomGiftItem::UpdateView()
{
    GiftBagCard::UpdateView();
    GBuyBtn->SetText(Catalogue::PriceText(*_bean)); // also when none is left
}

// What is always in it comes first, then the places.
void PanelActivityCustomGiftItem::ShowGoods()
{
    const auto add = [this](const ShowInfo& goods, bool isCustom) {
        SkeinManager::GListAddItemFromPool<PanelActivityCustomGiftGoods>(GGoodsList)
            ->SetData(_bean, goods, isCustom, [self = Ref(this)] {
                // The place hands this callback on to a popup, so the card is tested before it is
                // used.
                if (self) self->TryUpdateView();
            });
    };
    GGoodsList->ReturnItems();
    std::vector<ShowInfo> goods = Catalogue::GetGoods(*_bean);
    const size_t fixed = goods.size() - _bean->customGoodsList.size();
    // GetGoods has to include the chosen goods, at its end. With 4 goods, 1 of them chosen, fixed
    // is 3; 3 slots then make max(4, 3 + 3) = 6, which appends two empty entries that show as open
    // places.
    goods.resize(std::max(goods.size(), fixed + Catalogue::GetGiftBag(*_bean)->customSlot));
    for (size_t i = 0; i < goods.size(); i++)
        add(goods[i], i >= fixed);
}

bool PanelActivityCustomGiftItem::IsReady() const
{
    const LobbyGiftbag* row = Catalogue::GetGiftBag(*_bean);
    return row && _bean->buyCount < row->limitSingleCount && std::ssize(_bean->customGoodsList) >= row->customSlot;
}
