/*
 * Shows one month card and handles its sale and its daily reward. SetData looks for the catalogue
 * item that sells the card; UpdateView draws the pay button from that item, the days and the claim
 * button from the shared bean, and the rest from the config row. Buying and claiming both write to
 * the bean themselves and redraw through ShowState. After a purchase the list is also requested
 * from the lobby again, and after a claim the page is told through _claimed.
 */
#include "client/events/sales/PanelMonthCardItem.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/texts/NumberText.h"
#include "client/shop/pay/Catalogue.h"
#include "client/shop/pay/GemShop.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "config/tables/goods.h"
#include "config/tables/settings.h"
#include "config/tables/shop.h"
#include "toolkit/design/Format.h"

#include <algorithm>

PANEL(PanelMonthCardItem,
      nodes(CardName, Discount, Time, Bg, Icon, PayBtn, GetRewardBtn, GTipsBtn, ItemList1, ItemList2, TotalReward1,
            TotalReward2, TotalReward3),
      clicks(OnBuyClick, OnGetRewardClick), controllers(TotalReward_State, Day_State));

// The claimed function must not be empty, since it is called without a test after a claim.
void PanelMonthCardItem::SetData(const Shared<MothcardBean>& card, std::function<void()> claimed)
{
    _mothcardBean = card;
    _claimed = std::move(claimed);
    const auto sold = Catalogue::GetGemItemsByType(Catalogue::monthCard);
    const auto found = std::ranges::find(sold, card->id, [](const auto& item) { return item->productId; });
    // Without a match _gemItem is null, which disables the pay button and makes OnBuyClick return
    // at once.
    _gemItem = found == sold.end() ? Shared<GemItemBean>() : *found;
    SkeinPanel::SetData();
}

static void ShowGoods(const Ref<ui::List>& list, const std::string& text)
{
    SkeinTools::SetGListData<PanelPartGoods>(list, Catalogue::ReadGoods(text),
                                             [](auto& item, const ShowInfo& goods, int32_t) { item.SetData(goods); });
}

void PanelMonthCardItem::UpdateView()
{
    PayBtn->SetText(_gemItem ? Catalogue::PriceText(*_gemItem) : Localization::Get("MONTH_CARD_NOT_SOLD"));
    PayBtn->SetEnabled(bool(_gemItem));
    // Needs only the bean, so it comes before the test for the row: days and claim button are
    // right even for a card that the table doesn't know.
    ShowState();
    const Monthcard* row = Config<TMonthcard>().Get(_mothcardBean->id);
    if (!row) return;
    CardName->SetText(row->monthcardName());
    Discount->SetText(row->discount());
    ShowIcon(Bg, row->bg());
    ShowIcon(Icon, row->icon());
    GTipsBtn->SetTooltip(row->tips());
    ShowGoods(ItemList1, row->currentReward());
    ShowGoods(ItemList2, row->dailyReward());
    ShowTotal(row->totalReward());
}

void PanelMonthCardItem::ShowState()
{
    constexpr int32_t Few = 5;
    const int32_t days = _mothcardBean->monthCardDays;
    // 0 days give "none", 4 give "few" and 5 give "many". On "none" the time text isn't touched,
    // so that page must not show it.
    SetPage("Day_State", days < 1 ? "none" : days < Few ? "few" : "many");
    if (days >= 1) Time->SetText(WithValue("CN_TIME_D", days));
    GetRewardBtn->SetEnabled(_mothcardBean->monthCardState == CanGetReward);
}

// "goods|words;goods|words"
void PanelMonthCardItem::ShowTotal(const std::string& totalReward)
{
    const std::vector<std::string> entries = config::Split(totalReward, ';');
    // Pages count from 0, so three entries turn to page 2.
    SetPage("TotalReward_State", static_cast<int32_t>(entries.size()) - 1);
    const Ref<ui::Label> labels[] = {TotalReward1, TotalReward2, TotalReward3};
    // Entries after the third have no label and are left out.
    for (size_t i = 0; i < std::min(entries.size(), std::size(labels)); i++) {
        const std::vector<std::string> fields = config::Split(entries[i], '|');
        const Goods* goods = GoodsManager::GetGoods(std::atoi(fields[0].c_str()));
        ShowIcon(labels[i], goods ? goods->icon() : "");
        // For "12|words" the 12 has picked the icon and "words" is the text. An entry without a
        // bar clears the text, which a reused item may still have from another card.
        labels[i]->SetText(fields.size() > 1 ? fields[1] : "");
    }
}

// --- Buying

void PanelMonthCardItem::OnBuyClick(ui::Event&)
{
    constexpr int32_t UsualLimit = 90;
    if (!_gemItem) return;
    const int32_t limit = Config<TClientConfig>().Int("eMonthCardBuyLimitDays", UsualLimit);
    // The limit is for the days before the purchase, not after it: with 90, a role with 89 days
    // may still buy and gets to 119.
    if (_mothcardBean->monthCardDays >= limit) return Tell("MONTH_CARD_TIP");
    GemShop::CheckAndBuy(_gemItem, this, [this] { OnBought(); });
}

void PanelMonthCardItem::OnBought()
{
    constexpr int32_t Month = 30;
    // A reference into the shared bean, so the new count is also what the page's list holds.
    int32_t& days = _mothcardBean->monthCardDays;
    // Today's reward is still to be had, and counts.
    const bool keepsToday = days == 0 && _mothcardBean->monthCardState == CanGetReward;
    // keepsToday adds 0 or 1 and had to be worked out before days changes. From 0 days with a
    // reward still open this gives 0 + 30 + 1 = 31, from 4 days 34. A negative count is raised to
    // 0 first, so the new month isn't cut short.
    days = std::max(days, 0) + Month + keepsToday;
    ShowState();
    // What the lobby makes of it reaches the page.
    After(1, [] { LobbyRequest<GetMonthcardListReq>(); });
}

// --- Today's reward

void PanelMonthCardItem::OnGetRewardClick(ui::Event&)
{
    Ask<GainMonthcardReq, GainMonthcardRep>(this, {.id = _mothcardBean->id}, &PanelMonthCardItem::OnGainMonthcardRep);
}

void PanelMonthCardItem::OnGainMonthcardRep(const GainMonthcardRep::Data&)
{
    // Must be set before _claimed runs: the page then looks for cards at CanGetReward and would
    // otherwise still count this one.
    _mothcardBean->monthCardState = NoReward;
    ShowState();
    if (const Monthcard* row = Config<TMonthcard>().Get(_mothcardBean->id))
        UIManager::Instance()->ShowGoodsResultShowDialog(Catalogue::ReadGoods(row->dailyReward()));
    _claimed();
}
