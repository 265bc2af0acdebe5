/*
 * Decides which shop items are on offer, what they bring and whether more may be bought, then
 * carries out the purchase. The answers come from config tables, the role's data and the items
 * that PayManager holds. The type of an item picks its source: gift bags have a LobbyGiftbag row,
 * month cards a reward text, and the rest bring their own gems and gold. Buy splits into a free
 * claim, answered by the lobby, and a payment through PayManager; CheckAndBuy puts a request to
 * the lobby before either.
 */
#include "client/shop/GemShop.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/session/reports/Monitor.h"
#include "client/shop/offers/Offers.h"
#include "client/ui/PlayerState.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "config/GoodType.h"
#include "config/tables/Lists.h"
#include "config/tables/shop.h"

#include <algorithm>

// Items that are more than their gems and gold.
enum SpecialItem { GEM_MONTH_CARD_ID = 0, GOLD_MONTH_CARD_ID = 11 };

static bool IsGiftBag(const GemItemBean& item)
{
    using enum PayManager::ProductType;
    return item.type == Lobby_gift || item.type == FreeGift || item.type == DailyDeal;
}

const LobbyGiftbag* GemShop::GetGiftBag(const GemItemBean& item)
{
    // productId is looked up in this table for gift bags only; GetGoods uses it as a TMonthcard id
    // for month cards.
    return IsGiftBag(item) ? Config<TLobbyGiftbag>().Get(item.productId) : nullptr;
}

// Some bags are sold to those who have bought another one.
static bool HasBoughtBag(int32_t id)
{
    const auto bags = PayManager::GetGemItemsByType(PayManager::Lobby_gift);
    const auto bag = std::ranges::find(bags, id, [](const auto& each) { return each->productId; });
    // An id that no Lobby_gift item carries counts as bought, so a bag without such a predecessor
    // is not held back.
    return bag == bags.end() || (*bag)->buyCount > 0;
}

bool GemShop::IsOffered(const LobbyGiftbag& row)
{
    enum { Never = -1, WhileToldSo = 2 }; // its status
    if (row.status == Never || row.roleLevel > Session::RoleData->level) return false;
    const int64_t* end = PayManager::GiftEndTimes.Get(row.id);
    // With status 2 a missing end time refuses the bag, as does one that has passed; other
    // statuses skip this test.
    if (row.status == WhileToldSo && (!end || *end < ServerClock::Now())) return false;
    return HasBoughtBag(row.preGiftBagId) && GameUtils::IsGiftBagBetweenLimiteTime(row);
}

std::vector<Shared<GemItemBean>> GemShop::GetGiftBags()
{
    std::vector<Shared<GemItemBean>> bags = PayManager::GetGemItemsByType(PayManager::FreeGift);
    std::ranges::copy(PayManager::GetGemItemsByType(PayManager::Lobby_gift), std::back_inserter(bags));
    // Items without a row must be gone before the sort below, which reads pri through the pointer.
    std::erase_if(bags, [](const auto& bag) { return !GetGiftBag(*bag) || !IsOffered(*GetGiftBag(*bag)); });
    // Stable, so at equal pri the free gifts stay ahead of the Lobby_gift bags.
    std::ranges::stable_sort(bags, {}, [](const auto& bag) { return GetGiftBag(*bag)->pri; });
    return bags;
}

std::vector<ShowInfo> GemShop::ReadGoods(const std::string& text)
{
    std::vector<ShowInfo> goods;
    // "5|10;7|2" gives 10 of good 5 and 2 of good 7; a part that is not exactly two numbers is
    // left out.
    for (const std::string& each : config::Split(text, ';'))
        if (const std::vector<int32_t> pair = config::ReadInts(each, '|'); pair.size() == 2)
            goods.push_back({.id = pair[0], .num = pair[1]});
    return goods;
}

static std::vector<ShowInfo> GetCurrencies(const GemItemBean& item)
{
    // isCheckServer leaves the bare gems and gold: no month card notes, and no GT_EXEQUEUE entry
    // in their place.
    const bool isPlain = Session::RoleData && Session::RoleData->isCheckServer;
    const auto text = [&](int32_t card, const char* key) {
        return !isPlain && item.itemId == card ? Localization::Get(key) : std::string();
    };
    if (!isPlain && item.itemId == PayManager::EXECUTE_EXTRA_QUEUE_ID) return {{.id = GT_EXEQUEUE, .num = 1}};
    std::vector<ShowInfo> goods;
    if (item.gem > 0)
        goods.push_back({.id = GT_DIAMOND,
                         .num = PayManager::GemsOf(item),
                         .msg = text(GEM_MONTH_CARD_ID, "PayStore_Tip_MailMonthCard")});
    if (item.gold > 0)
        goods.push_back(
            {.id = GT_GOLD, .num = item.gold, .msg = text(GOLD_MONTH_CARD_ID, "PayStore_Tip_MailMonthCardgold")});
    return goods;
}

std::vector<ShowInfo> GemShop::GetGoods(const GemItemBean& item)
{
    if (item.type == PayManager::monthCard) {
        const Monthcard* card = Config<TMonthcard>().Get(item.productId);
        return card ? ReadGoods(card->currentReward()) : std::vector<ShowInfo>();
    }
    const LobbyGiftbag* bag = GetGiftBag(item);
    if (!bag) return GetCurrencies(item);
    std::vector<ShowInfo> goods;
    for (const auto& [id, count] : bag->Goods())
        if (id > 0) goods.push_back({.id = id, .num = count});
    // Each officer listed counts once, and the type keeps its id apart from those of goods.
    for (const int32_t officer : config::ReadInts(bag->officerIds(), '|'))
        if (officer > 0) goods.push_back({.id = officer, .num = 1, .type = ShowInfo::InfoType::Officer});
    for (const auto& chosen : item.customGoodsList)
        goods.push_back({.id = chosen->goodsId, .num = chosen->goodsNum});
    return goods;
}

std::string GemShop::PriceText(const GemItemBean& item)
{
    return PayManager::IsFree(item) ? Localization::Get("FREE_GIFTBAG_BUY") : PayManager::PriceText(item);
}

bool GemShop::IsMonthCard(const GemItemBean& item)
{
    // Goes by itemId, not by the monthCard type that GetGoods tests.
    return item.itemId == GEM_MONTH_CARD_ID || item.itemId == GOLD_MONTH_CARD_ID;
}

bool GemShop::CanBuyMore(const GemItemBean& item)
{
    const LobbyGiftbag* bag = GetGiftBag(item);
    // A gift bag is measured by buyCount, other items by todayCount. With a limitNum of 3, a
    // todayCount of 2 allows one more and 3 allows none; a limitNum of 0, or no row, sets no
    // limit.
    if (bag) return PayManager::IsFree(item) || item.buyCount < bag->limitSingleCount;
    const PayPrototype* row = Config<TPayPrototype>().Get(item.itemId);
    return !row || row->limitNum == 0 || item.todayCount < row->limitNum;
}

// --- Buying

static void Claim(const Shared<GemItemBean>& item, Ref<Component> owner, const std::function<void()>& bought)
{
    Ask<BuyFreeGiftBagReq, BuyFreeGiftBagRep>(owner.Get(), {.id = item->itemId}, [item, bought](const auto& reply) {
        // Others may be on offer now; after a refusal this one isn't.
        PayManager::Instance()->RequestProducts();
        if (reply.retCode != 0) return ErrCodeManager::ShowServerError(reply.retCode);
        std::vector<ShowInfo> received;
        for (const auto& [id, count] : reply.goodsMap)
            received.push_back({.id = id, .num = count});
        for (const auto& [id, count] : reply.officerMap)
            received.push_back({.id = id, .num = count, .type = ShowInfo::InfoType::Officer});
        // Counted before the callback below, so that it reads the new number.
        item->buyCount++;
        UIManager::Instance()->ShowGoodsResultShowDialog(received);
        GameUtils::SynPlayerGem();
        if (bought) bought();
    });
}

void GemShop::Buy(const Shared<GemItemBean>& item, Ref<Component> owner, std::function<void()> bought)
{
    if (PayManager::IsFree(*item)) return Claim(item, owner, bought);
    // What the player has chosen for it may change meanwhile.
    const std::vector<ShowInfo> goods = GetGoods(*item);
    PayManager::Instance()->CheckPay(item, 1, owner, [goods, bought](const PayFinishedEventArgs& paid) {
        // Any other code ends here: no report, no goods dialog and no callback.
        if (paid.code != PayCode::Success) return;
        Monitor::Purchase(paid.item->name(), 1, paid.item->price);
        if (!goods.empty()) UIManager::Instance()->ShowGoodsResultShowDialog(goods);
        if (bought) bought();
    });
}

void GemShop::CheckAndBuy(const Shared<GemItemBean>& item, Ref<Component> owner, std::function<void()> bought)
{
    // Buy runs inside the reply handler, so nothing is paid or claimed before the lobby has
    // answered.
    Ask<CheckPayReq, LobbyRequestRes>(owner.Get(), {.itemId = item->itemId, .price = item->price},
                                      [item, owner, bought](const auto&) { Buy(item, owner, bought); });
}
