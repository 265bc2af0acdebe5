/*
 * Picks the gift bags that can be offered now and gives them to ShopOffersPage as its list.
 */
#include "client/shop/offers/PanelSpecialOffersMain.h"

#include "client/shop/offers/PanelSpecialOffersItem.h"
#include "client/shop/pay/Catalogue.h"
#include "client/shop/pay/Offers.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/shop.h"

#include <algorithm>

PANEL(PanelSpecialOffersMain, nodes(GItemList, GGoodsList, GNameText, GPriceText, GDescText, GIconLoader),
      clicks(OnBuyClick), controllers(Tips, isCanBuy));

// Depends on the current time: it runs for each redraw and, through IsHaveGift, when the shop asks
// whether to show the tab.
std::vector<Shared<GemItemBean>> PanelSpecialOffersMain::GetValidGiftBagProto()
{
    constexpr int32_t SpecialOffer = 2, NeverOffered = -1;
    auto offers = Catalogue::GetGemItemsByType(Catalogue::Lobby_gift);
    // The test for a missing bag must stay first, as the others read the bag.
    std::erase_if(offers, [](const auto& offer) {
        const LobbyGiftbag* bag = Catalogue::GetGiftBag(*offer);
        return !bag || bag->showType != SpecialOffer || bag->status == NeverOffered ||
               !GameUtils::IsGiftBagBetweenLimiteTime(*bag);
    });
    // The lowest pri comes first, and bags with the same pri keep the catalogue's order. The bag
    // can be read without a test because the filter above has removed offers without one.
    std::ranges::stable_sort(offers, {}, [](const auto& offer) { return Catalogue::GetGiftBag(*offer)->pri; });
    return offers;
}

void PanelSpecialOffersMain::AddRow(const Shared<GemItemBean>& offer)
{
    // An offer that ends leaves the list.
    SkeinManager::GListAddItemFromPool<PanelSpecialOffersItem>(GItemList)->SetData(offer, [this] { SetProtocol(); });
}

void PanelSpecialOffersMain::ShowDetail(const GemItemBean& offer)
{
    GDescText->SetText(ui::Marked{Catalogue::GetGiftBag(offer)->describetion()});
    SetPage("isCanBuy", Catalogue::CanBuyMore(offer) ? "yes" : "no");
}
