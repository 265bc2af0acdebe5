/*
 * Keeps a shop page current: it asks for the products and the state of the extra queue, and draws
 * again when the catalogue changes or a purchase reports back. hasExtraQueue ties these paths
 * together, since the queue's reply and the purchase callback write it and GetSorted reads it.
 */
#include "client/shop/ShopPage.h"

#include "client/core/ConfigSets.h"
#include "client/shop/GemShop.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/shop.h"

#include <algorithm>

void ShopPage::Start()
{
    PayManager::CatalogueChanged().Add(this, [this] { TryUpdateView(); });
    SetProtocol();
    SetStart();
}

void ShopPage::SendProtocol()
{
    SkeinPanel::SendProtocol();
    PayManager::Instance()->RequestProducts(Ref(this), [this](const auto&) { OnProducts(); });
}

void ShopPage::Buy(const Shared<GemItemBean>& item)
{
    GemShop::Buy(item, this, [this, id = item->itemId] {
        // Or-ing keeps a queue that is already known when something else is bought.
        hasExtraQueue |= id == PayManager::EXECUTE_EXTRA_QUEUE_ID;
        TryUpdateView();
    });
}

void ShopPage::AskForQueue()
{
    Ask<GetDailyBoonUIReq, GetDailyBoonUIRep>(
        this, {},
        [this](const auto& boon) {
            hasExtraQueue = boon.isbuyEvent == 1;
            queueEnd = boon.waitQueueEndTime;
            UpdateAfterProtocol();
        },
        [this] { UpdateAfterProtocol(); });
}

std::vector<Shared<GemItemBean>> ShopPage::GetSorted(PayManager::ProductType type) const
{
    std::vector<Shared<GemItemBean>> items = PayManager::GetGemItemsByType(type);
    const auto& prices = Config<TPayPrototype>();
    std::ranges::stable_sort(items, {}, [&](const auto& item) {
        const PayPrototype* row = prices.Get(item->itemId);
        const bool isOwned = hasExtraQueue && item->itemId == PayManager::EXECUTE_EXTRA_QUEUE_ID;
        // Pairs compare the flag first, so an owned queue with pri 1 comes after other items with
        // pri 90.
        return std::pair(isOwned, row ? row->pri : 0);
    });
    return items;
}
