/*
 * Shows the day's single gift bags and their bundle, and sells them. The lobby's answer to
 * RequestBought fills _bought, from which the view is drawn. A successful payment and the end of
 * the day both ask again, while a change in the catalogue only redraws.
 */
#include "client/events/deals/PanelDailyDealMain.h"

#include "client/core/ConfigSets.h"
#include "client/core/time/ServerDate.h"
#include "client/events/deals/DailyDeals.h"
#include "client/events/deals/PanelDailyDealBuyItem.h"
#include "client/shop/pay/Catalogue.h"
#include "client/shop/pay/PayManager.h"
#include "client/ui/Countdown.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/shop.h"

#include <algorithm>

PANEL(PanelDailyDealMain, nodes(GNameText, BuyItemList, GLeftTimeText, GBuyBtn, GDiscountText), clicks(OnBuyClick),
      controllers(CollectionPay_state));

void PanelDailyDealMain::Start()
{
    // Listening starts before the request, so that its result can't be missed.
    Catalogue::Changed().Add(this, [this] { TryUpdateView(); });
    Catalogue::Instance()->RequestProducts();
    SetStart();
    RequestBought();
}

void PanelDailyDealMain::RequestBought()
{
    AskToShow<LobbyDayIndulgenceGiftbagReq, LobbyDayIndulgenceGiftbagRep>(this, {}, [this](const auto& reply) {
        // The answer replaces the whole map, so purchases of an earlier day don't linger.
        _bought = reply.dayIndulgenceBuyMap;
        // The lobby may not have credited it yet.
        for (const ComboGiftbag& combo : Config<TComboGiftbag>()._data)
            if (Catalogue::Instance()->IsPaid(Catalogue::DailyDeal, combo.id)) _bought[combo.id] = 1;
        SetData();
    });
}

// The bundle counts for each of its bags.
bool PanelDailyDealMain::IsBought(int32_t combo) const
{
    const ComboGiftbag* bundle = DailyDeals::GetBundle();
    return _bought.Get(combo) || (bundle && _bought.Get(bundle->id));
}

void PanelDailyDealMain::UpdateView()
{
    const auto singles = DailyDeals::GetSingles();
    SkeinTools::SetGListData<PanelDailyDealBuyItem>(
        BuyItemList, singles, [this](auto& row, const ComboGiftbag* combo, int32_t) {
            row.SetData(*combo, IsBought(combo->id), [this, combo] { Buy(*combo); });
        });
    const LobbyGiftbag* bag = singles.empty() ? nullptr : DailyDeals::GetBag(*singles.front());
    GNameText->SetText(bag ? bag->typeName() : "");
    // At the end of the day the new answer redraws the view, and that starts the next countdown.
    Countdown::Show(GLeftTimeText, ServerDate::EndOfToday(), [this] { RequestBought(); });
    ShowBundle();
}

void PanelDailyDealMain::ShowBundle()
{
    const ComboGiftbag* bundle = DailyDeals::GetBundle();
    const Shared<GemItemBean> item = bundle ? DailyDeals::GetItem(*bundle) : nullptr;
    // The bundle is open only while nothing at all was bought today; a single bag is enough to
    // close it.
    SetPage("CollectionPay_state", !item ? "none" : _bought.empty() ? "open" : "closed");
    // No item also covers no bundle, so the bundle can be read below.
    if (!item) return;
    GBuyBtn->SetText(Catalogue::PriceText(*item));
    GDiscountText->SetText(bundle->discount());
}

void PanelDailyDealMain::OnBuyClick(ui::Event&)
{
    if (const ComboGiftbag* bundle = DailyDeals::GetBundle()) Buy(*bundle);
}

void PanelDailyDealMain::Buy(const ComboGiftbag& combo)
{
    const Shared<GemItemBean> item = DailyDeals::GetItem(combo);
    if (!item) return;
    // The callback keeps a reference to the row and runs after Buy has returned, so combo must be
    // a row of the table, not a local copy.
    PayManager::Instance()->CheckPay(item, 1, Ref(this), [this, &combo](const PayFinishedEventArgs& paid) {
        if (paid.code != PayCode::Success) return;
        RequestBought();
        UIManager::Instance()->ShowGoodsResultShowDialog(DailyDeals::GetRewards(combo));
    });
}
