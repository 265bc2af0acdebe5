/*
 * Turns a ware into what its views show: price, currency, stock, badge and time. The static
 * methods hold the rules, so that the list, the details and the purchase dialog agree, and Show
 * applies them to one panel.
 */
#include "client/shop/goods/ShopItemView.h"

#include "client/ui/Countdown.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/GoodType.h"
#include "config/tables/goods.h"

#include <algorithm>

// Counts from 1, and ShowCurrency subtracts 1 to get the page: Crystal is 3 and selects page 2.
enum CostType { Gems = 1, Gold, Crystal, Item };

int32_t ShopItemView::PriceOf(const ShopItemBean& item)
{
    return item.isDiscount == 1 ? item.specialPrice : item.originalPrice;
}

int32_t ShopItemView::CurrencyOf(const ShopItemBean& item)
{
    switch (item.costType) {
    case Gems:
        return GT_DIAMOND;
    case Gold:
        return GT_GOLD;
    case Crystal:
        return GT_CRYSTAL;
    case Item:
        return item.costGoodsId;
    default:
        return 0;
    }
}

std::optional<int32_t> ShopItemView::LeftOf(const ShopItemBean& item)
{
    // The single limit hides the server's: with 2 and 50 left the result is 2. No value means no
    // limit, while 0 means sold out.
    if (item.isLimitSingleCnt == 1) return item.remainSingleCnt;
    if (item.isLimitServerCnt == 1) return item.remainServerCnt;
    return {};
}

void ShopItemView::ShowCurrency(const Ref<ui::Container>& panel, const Ref<ui::Loader>& icon, const ShopItemBean& item)
{
    panel->GetController("consumeType")->SetSelectedIndex(item.costType - 1);
    const Goods* goods = item.costType == Item ? GoodsManager::GetGoods(item.costGoodsId) : nullptr;
    ShowIcon(icon, goods ? goods->icon() : "");
}

// A badge that the server has chosen, or the first that fits.
static int32_t BadgeOf(const ShopItemBean& item)
{
    if (item.coner_mark >= 1) return item.coner_mark;
    const int32_t flags[] = {item.isHot,      item.isNew, item.isDiscount, item.isLimitSingleCnt, item.isLimitServerCnt,
                             item.isLimitTime};
    const auto found = std::ranges::find(flags, 1);
    // Badges count from 1 and 0 means none: a ware that is new and discounted matches at index 1
    // and gets 2.
    return found == std::end(flags) ? 0 : static_cast<int32_t>(found - flags) + 1;
}

void ShopItemView::Show(const ShopItemBean& item, const char* sign, int64_t end, std::function<void()> over)
{
    ShowIcon(GIconLoader, item.icon());
    GPriceText->SetText(std::to_string(PriceOf(item)));
    ShowCurrency(Panel, GConsumeIconLoader, item);
    SetPage(sign, BadgeOf(item));
    const auto left = LeftOf(item);
    SetPage("isShowNum", left.has_value());
    GCountText->SetText(std::to_string(left.value_or(0)));
    SetPage("isShowTime", item.isLimitTime == 1);
    // Rows are reused, so a ware without a time limit has to stop the countdown of an earlier one.
    if (item.isLimitTime == 1)
        Countdown::Show(GTimeText, end, std::move(over), Countdown::InLargestPart);
    else
        Countdown::Stop(GTimeText);
}
