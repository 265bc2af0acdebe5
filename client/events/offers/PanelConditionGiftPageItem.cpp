/*
 * Draws one offer: its name, icon, goods and rebate from the config row of its id, the time that
 * is left, and what it costs. SetData keeps the offer that UpdateView and ShowPrice then read.
 * Buying goes to ConditionGiftManager with nothing but the id, whatever the kind of price.
 */
#include "client/events/offers/PanelConditionGiftPageItem.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/UtilityTools.h"
#include "client/events/offers/ConditionGiftManager.h"
#include "client/shop/pay/Catalogue.h"
#include "client/ui/Countdown.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/shop.h"
#include "toolkit/design/Format.h"

PANEL(PanelConditionGiftPageItem,
      nodes(GRebateLabel, GGiftNameLabel, GLeftTimeLabel, GPriceText, GIconLoader, GRewardList, GBuyBtn, GStoreBtn),
      clicks(OnBuyClick), controllers(BTN_State, consumeType, purse));

void PanelConditionGiftPageItem::SetData(Shared<ConditionGiftInfo> giftInfo)
{
    _giftInfo = std::move(giftInfo);
    SkeinPanel::SetData();
}

void PanelConditionGiftPageItem::UpdateView()
{
    const ConditionGiftpackage& row = *Config<TConditionGiftpackage>().Get(_giftInfo->id);
    GGiftNameLabel->SetText(row.name());
    GRebateLabel->SetText(ui::Format(Localization::Get("CONDITIONGIFT_REBATE"), {row.rebate()}));
    GRebateLabel->SetVisible(!row.rebate().empty());
    ShowIcon(GIconLoader, row.iconGift());
    SkeinTools::SetGListData<PanelPartGoods>(
        GRewardList, config::ReadGoods(row.reward(), '|', '_'),
        [](auto& item, const config::GoodsCount& goods, int32_t) { item.SetData(goods.goodsId, goods.count); });
    // The id is copied so that the callback still names this offer if the page has meanwhile been
    // given another one.
    const int32_t id = _giftInfo->id;
    // When the time runs out the offer is taken out of the manager's lists, not just off this
    // page.
    Countdown::Show(
        GLeftTimeLabel, ConditionGiftManager::GetEndTime(*_giftInfo),
        [id] { ConditionGiftManager::Instance()->RemoveConditionGiftById(id); },
        [](int64_t secondsLeft) {
            return ui::Format(Localization::Get("CONDITIONGIFT_LEFTTIME_DESC"),
                              {UtilityTools::TimeParseToHMS(secondsLeft)});
        });
    ShowPrice();
}

void PanelConditionGiftPageItem::ShowPrice()
{
    enum { Crystals = 1, Gems = 2, Store = 3 };
    const ConditionGiftpackage& row = *Config<TConditionGiftpackage>().Get(_giftInfo->id);
    const bool isCurrency = row.costType == Crystals || row.costType == Gems;
    // The cost type picks one of three buttons; a type other than the three above counts as free.
    SetPage("BTN_State", isCurrency ? "currency" : row.costType == Store ? "store" : "free");
    if (isCurrency) {
        const int32_t owned = row.costType == Gems ? GameUtils::GemNum() : GameUtils::CrystalNum();
        SetPage("consumeType", row.costType == Gems ? "gems" : "crystal");
        // Page 1 marks a price beyond the purse: a cost of 100 with 80 owned gives 1, with exactly
        // 100 owned it gives 0.
        SetPage("purse", row.costVaule > owned);
        GPriceText->SetText(UtilityTools::GetFormatNum(row.costVaule));
        return;
    }
    // A store offer has no item while the store's prices aren't known. Its button is then disabled
    // and says that there is no price, until PanelConditionGiftMain draws the pages again with the
    // products. A free offer needs no item, so its button stays enabled.
    const auto item = ConditionGiftManager::GetStoreItem(_giftInfo->id);
    GStoreBtn->SetEnabled(item || row.costType != Store);
    GStoreBtn->SetText(row.costType != Store ? Localization::Get("CONDITIONGIFT_FREE")
                       : item                ? Catalogue::PriceText(*item)
                                             : Localization::Get("CONDITIONGIFT_NO_PRICE"));
}

void PanelConditionGiftPageItem::OnBuyClick(ui::Event&)
{
    ConditionGiftManager::Instance()->OnConditionGiftBuyReq(_giftInfo->id);
}
