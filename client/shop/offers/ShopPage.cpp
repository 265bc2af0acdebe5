/*
 * Gets what a page for money needs before it is drawn. SendProtocol requests the products;
 * OnProducts then draws the page, or first asks for the state of the queue if the page sells it.
 * Later changes of the catalogue redraw the page without a new request.
 */
#include "client/shop/offers/ShopPage.h"

#include "client/core/ConfigSets.h"
#include "client/shop/pay/Catalogue.h"
#include "client/shop/pay/PayManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/shop.h"

#include <algorithm>

void ShopPage::OnEnable()
{
    // Does nothing until Start has run, since Start makes the first request itself.
    if (IsStart()) SetProtocol();
}

void ShopPage::Start()
{
    Catalogue::Changed().Add(this, [this] { TryUpdateView(); });
    PayManager::PurchaseArrived().Add(this, [this] {
        if (IsActive() && SellsQueue())
            AskQuietly<GetDailyBoonUIReq, GetDailyBoonUIRep>(this, {}, &ShopPage::OnGetDailyBoonUIRep);
    });
    SetProtocol();
    SetStart();
}

void ShopPage::SendProtocol()
{
    Catalogue::Instance()->RequestProducts(Ref(this), [this] { OnProducts(); });
}

void ShopPage::OnProducts()
{
    if (!SellsQueue()) return UpdateAfterProtocol();
    AskToShow<GetDailyBoonUIReq, GetDailyBoonUIRep>(this, {}, &ShopPage::OnGetDailyBoonUIRep,
                                                    [this] { UpdateAfterProtocol(); });
}

void ShopPage::OnGetDailyBoonUIRep(const GetDailyBoonUIRep::Data& reply)
{
    // Either source is enough: the reply, or a payment that the catalogue knows of.
    _hasExtraQueue = reply.isbuyEvent == 1 || Catalogue::Instance()->IsPaid(Catalogue::EXECUTE_EXTRA_QUEUE_ID);
    _queueEnd = reply.waitQueueEndTime;
    UpdateAfterProtocol();
}

std::vector<Shared<GemItemBean>> ShopPage::GetSorted(Catalogue::ProductType type) const
{
    std::vector<Shared<GemItemBean>> items = Catalogue::GetGemItemsByType(type);
    const auto& prices = Config<TPayPrototype>();
    std::ranges::stable_sort(items, {}, [&](const auto& item) {
        const PayPrototype* row = prices.Get(item->itemId);
        const bool isOwned = _hasExtraQueue && item->itemId == Catalogue::EXECUTE_EXTRA_QUEUE_ID;
        // False sorts before true, so an owned queue with pri 10 still comes after an item with
        // pri 90. An item without a row in the price table counts as pri 0.
        return std::pair(isOwned, row ? row->pri : 0);
    });
    return items;
}
