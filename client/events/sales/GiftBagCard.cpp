/*
 * Draws what gift bag cards have in common and leaves the goods to the subclass through ShowGoods.
 * UpdateView looks up the bag's table row and fills texts, limit, time, goods and button in turn.
 * The button also asks IsReady, which a subclass may tighten, and the callback of a purchase
 * redraws the card from the same shared bean.
 */
#include "client/events/sales/GiftBagCard.h"

#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/events/LobbyGiftInfo.h"
#include "client/shop/pay/Catalogue.h"
#include "client/shop/pay/GemShop.h"
#include "client/shop/pay/Offers.h"
#include "client/ui/Countdown.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/shop.h"

#include <fmt/format.h>

#include <algorithm>

void GiftBagCard::SetData(const Shared<GemItemBean>& bean)
{
    _bean = bean;
    SkeinPanel::SetData();
}

void GiftBagCard::UpdateView()
{
    const LobbyGiftbag* bag = Catalogue::GetGiftBag(*_bean);
    // The helpers called further down count on this check: ShowTimeLeft dereferences the same
    // lookup without a test.
    if (!bag) return;
    ShowIcon(GBgLoader, bag->icon());
    GTitleText->SetText(_bean->name());
    GDescText->SetText(bag->content1());
    GPercentText->SetText(bag->content2());
    SetPage("HasPercent", !bag->content2().empty());
    const int32_t limit = bag->limitSingleCount;
    SetPage("ShowBuyCount", limit > 0);
    // With a limit of 3 and 1 bought this reads "2/3". A count above the limit still gives 0, not
    // a negative number.
    GBuyCountLimitText->SetText(fmt::format("{}/{}", std::max(0, limit - _bean->buyCount), limit));
    ShowTimeLeft();
    ShowGoods();
    ShowBuyButton();
}

// The lobby may say more than the table about how long the role can buy it.
void GiftBagCard::ShowTimeLeft()
{
    const LobbyGiftbag& bag = *Catalogue::GetGiftBag(*_bean);
    const bool isLimited = bag.isLimitTime > 0;
    SetPage("ShowLeftTime", isLimited);
    // Stopped before the early return, or a card that is used again for a bag without a time limit
    // would keep the old countdown running.
    Countdown::Stop(GEndTimeText);
    if (!isLimited) return;
    const int64_t* told = Catalogue::GiftEndTimes.Get(bag.id);
    if (told && LobbyGiftInfo(bag.id, *told).IsForeverLibao())
        return GEndTimeText->SetText(Localization::Get("GiftBag_Display1"));
    // The lobby tells a moment, the table only a duration, so the clock is added to the second
    // alone.
    Countdown::Show(GEndTimeText, told ? *told : ServerClock::Now() + GameUtils::GetGiftLimiteTime(bag));
}

void GiftBagCard::ShowBuyButton()
{
    const bool isLeft = Catalogue::CanBuyMore(*_bean);
    const std::string price = Catalogue::PriceText(*_bean);
    GBuyBtn->SetText(isLeft ? price : Localization::Get("PayStore_Bought"));
    GBuyBtn->SetEnabled(isLeft && IsReady() && !price.empty());
}

void GiftBagCard::OnBuyItemClick(ui::Event&)
{
    GemShop::Buy(_bean, this, [this] { TryUpdateView(); });
}
