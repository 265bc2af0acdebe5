/*
 * Supplies the deals and the state of the chosen one to ShopOffersPage, which calls GetOffers,
 * then AddRow for each deal, then ShowDetail.
 */
#include "client/shop/offers/PanelCrazyGoodMain.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/shop/offers/PanelCrazyGoodItem.h"
#include "client/shop/offers/QueueOffer.h"
#include "client/shop/pay/Catalogue.h"
#include "client/ui/Countdown.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/shop.h"

PANEL(PanelCrazyGoodMain,
      nodes(GItemList, GGoodsList, GNameText, GPriceText, GDescText, GIconLoader, GLeftDayText, GBoughtText),
      clicks(OnBuyClick), controllers(Tips, components));

std::vector<Shared<GemItemBean>> PanelCrazyGoodMain::GetOffers() const
{
    auto deals = GetSorted(Catalogue::crazyGoodDeal);
    // GetSorted returns a vector of its own, so taking the month cards out here doesn't touch the
    // catalogue.
    std::erase_if(deals, [](const auto& deal) { return Catalogue::IsMonthCard(*deal); });
    return deals;
}

void PanelCrazyGoodMain::AddRow(const Shared<GemItemBean>& offer)
{
    SkeinManager::GListAddItemFromPool<PanelCrazyGoodItem>(GItemList)->SetData(offer);
}

void PanelCrazyGoodMain::ShowDetail(const GemItemBean& offer)
{
    const PayPrototype* row = Config<TPayPrototype>().Get(offer.itemId);
    GDescText->SetText(ui::Marked{row ? row->desc() : offer.desc()});
    const bool isQueue = offer.itemId == Catalogue::EXECUTE_EXTRA_QUEUE_ID;
    // _queueEnd comes with the reply that ShopPage handles and stays 0 until then, so nothing runs
    // before it. Running goes before sold: a queue that is owned and hasn't ended shows its
    // countdown.
    const bool runs = isQueue && QueueOffer::GetIsQueueShopItem(offer._icon) && _queueEnd > ServerClock::Now();
    const bool isOwned = isQueue && _hasExtraQueue;
    SetPage("components", runs ? "running" : isOwned || !Catalogue::CanBuyMore(offer) ? "sold" : "buyable");
    GBoughtText->SetText(Localization::Get(isOwned ? "PayStore_Bought" : "payprototype_goldsellout"));
    // All deals share this text, so choosing another one has to stop the queue's countdown. When
    // the countdown ends, the page asks the server again.
    if (runs)
        Countdown::Show(
            GLeftDayText, _queueEnd, [this] { SetProtocol(); }, Countdown::WithoutZeros);
    else
        Countdown::Stop(GLeftDayText);
}
