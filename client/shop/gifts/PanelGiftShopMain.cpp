/*
 * Chooses which gift bags the two gift pages offer, and shows how long the limited ones last.
 * GetValidGiftBagProto2 filters the catalogue and asks IsHere whether a bag belongs to the page;
 * GetOffers then takes out groups that are shown elsewhere. UpdateView lets the base draw before
 * it sets the countdown.
 */
#include "client/shop/gifts/PanelGiftShopMain.h"

#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/shop/gifts/PanelDrawOfficerShop.h"
#include "client/shop/gifts/PanelGiftShopItem.h"
#include "client/shop/pay/Catalogue.h"
#include "client/shop/pay/Offers.h"
#include "client/ui/Countdown.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/shop.h"

PANEL(PanelGiftShopMain, nodes(GItemList, GGoodsList, GNameText, GPriceText, GDescText, GIconLoader, GTimeText),
      clicks(OnBuyClick), controllers(Tips, countdown));
PANEL(PanelDrawOfficerShop, nodes(GItemList, GGoodsList, GNameText, GPriceText, GDescText, GIconLoader, GTimeText),
      clicks(OnBuyClick), controllers(Tips, countdown));

// Groups of gift bags that have a page of their own.
enum BagType { TakeTheLead = 20, ChooseTheGoods = 42, DrawOfficers = 44 };

void PanelGiftShopMain::UpdateView()
{
    ShopOffersPage::UpdateView();
    const int64_t left = GameUtils::GetShowAd() ? GameUtils::GetLimitGiftBagLeftTime() : 0;
    SetPage("countdown", left > 0);
    // Comes before the early return, so that an old countdown does not run on when no time is
    // left.
    Countdown::Stop(GTimeText);
    if (left <= 0) return;
    // The end is in milliseconds, but the formatter gets seconds and multiplies them back: 90
    // become 90000. At the end the page draws again and reads the time left anew.
    Countdown::Show(
        GTimeText, ServerClock::Now() + left, [this] { TryUpdateView(); },
        [](int64_t seconds) { return UtilityTools::TimeParseTod_h_m_s(seconds * 1000); });
}

// The opposite of the test in PanelDrawOfficerShop, so a bag passes on exactly one of the two
// pages.
bool PanelGiftShopMain::IsHere(const LobbyGiftbag& row) const
{
    return row.type != DrawOfficers;
}

bool PanelDrawOfficerShop::IsHere(const LobbyGiftbag& row) const
{
    return row.type == DrawOfficers;
}

std::vector<Shared<GemItemBean>> PanelGiftShopMain::GetValidGiftBagProto2() const
{
    constexpr int32_t SpecialOffer = 2;
    auto bags = Catalogue::GetGiftBags();
    std::erase_if(bags, [this](const auto& bag) {
        const LobbyGiftbag& row = *Catalogue::GetGiftBag(*bag);
        // With a limit of 3 a bag stays at 2 purchases and goes at 3.
        return bag->buyCount >= row.limitSingleCount || row.showType == SpecialOffer || !IsHere(row);
    });
    return bags;
}

std::vector<Shared<GemItemBean>> PanelGiftShopMain::GetOffers() const
{
    auto bags = GetValidGiftBagProto2();
    std::erase_if(bags, [](const auto& bag) {
        const int32_t type = Catalogue::GetGiftBag(*bag)->type;
        return type == TakeTheLead || type == ChooseTheGoods;
    });
    return bags;
}

void PanelGiftShopMain::AddRow(const Shared<GemItemBean>& offer)
{
    SkeinManager::GListAddItemFromPool<PanelGiftShopItem>(GItemList)->SetData(offer);
}

void PanelGiftShopMain::ShowDetail(const GemItemBean& offer)
{
    GDescText->SetText(ui::Marked{Catalogue::GetGiftBag(offer)->describetion()});
}
