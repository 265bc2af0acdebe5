/*
 * Buys an item on behalf of a window and shows the player what it has brought. Buy claims free
 * items at the lobby and sends the others through PayManager; CheckAndBuy asks the lobby first and
 * goes on to Buy from its answer. A claim shows what the reply lists, a payment what was read from
 * the item before paying.
 */
#include "client/shop/pay/GemShop.h"

#include "client/session/reports/Monitor.h"
#include "client/shop/pay/Catalogue.h"
#include "client/ui/PlayerState.h"
#include "client/ui/waiting/Ask.h"

static void Claim(const Shared<GemItemBean>& item, Ref<Component> owner, const std::function<void()>& bought)
{
    const auto claimed = [item, bought](const auto& reply) {
        Catalogue::Instance()->RequestProducts(); // others may be on offer now
        std::vector<ShowInfo> received;
        for (const auto& [id, count] : reply.goodsMap)
            received.push_back({.id = id, .num = count});
        for (const auto& [id, count] : reply.officerMap)
            received.push_back({.id = id, .num = count, .type = ShowInfo::InfoType::Officer});
        // Raised on the shared item before `bought` runs, so a window that redraws itself there
        // sees the new count.
        item->buyCount++;
        UIManager::Instance()->ShowGoodsResultShowDialog(received);
        GameUtils::SynPlayerGem();
        if (bought) bought();
    };
    // After a refusal it isn't on offer any more.
    Ask<BuyFreeGiftBagReq, BuyFreeGiftBagRep>(owner.Get(), {.id = item->itemId}, claimed,
                                              [] { Catalogue::Instance()->RequestProducts(); });
}

void GemShop::Buy(const Shared<GemItemBean>& item, Ref<Component> owner, std::function<void()> bought)
{
    if (Catalogue::IsFree(*item)) return Claim(item, owner, bought);
    // What the player has chosen for it may change meanwhile.
    const std::vector<ShowInfo> goods = Catalogue::GetGoods(*item);
    PayManager::Instance()->CheckPay(item, 1, owner, [goods, bought](const PayFinishedEventArgs& paid) {
        // Other results end here, without goods being shown and without `bought`.
        if (paid.code != PayCode::Success) return;
        Monitor::Purchase(paid.item->name(), 1, paid.item->price);
        if (!goods.empty()) UIManager::Instance()->ShowGoodsResultShowDialog(goods);
        if (bought) bought();
    });
}

void GemShop::CheckAndBuy(const Shared<GemItemBean>& item, Ref<Component> owner, std::function<void()> bought)
{
    Ask<CheckPayReq, LobbyRequestRes>(owner.Get(), {.itemId = item->itemId, .price = item->price},
                                      [item, owner, bought](const auto&) { Buy(item, owner, bought); });
}
