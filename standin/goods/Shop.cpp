/*
 * Offers a fixed list of wares and sells them for what the purse holds. A list request picks the
 * wares of one shop, drops skins that the role no longer needs and describes the rest with prices
 * and limits. A purchase goes through Sell, which checks limits and time again, takes the price,
 * gives the goods and then counts the purchase. What a role has bought, and since when it knows
 * the shop, is kept in Purchases and feeds both the description and the checks.
 */
#include "protocol/messages/lobby/shop.h"
#include "config/tables/goods.h"
#include "protocol/messages/lobby/common.h"
#include "standin/goods/Wardrobe.h"
#include "standin/world/Feature.h"
#include "standin/world/Now.h"
#include "standin/world/Refusals.h"

#include <algorithm>
#include <limits>

// Goods for what a role has in the lobby.

namespace standin {

using namespace qv;
using qvio::Share;

namespace {

enum Shop { Premium = 1, Skins = 3, BattlePass = 4, Activity = 5 };
// The values are the item ids of the currencies, so they can be used directly to pay and to count
// in the purse.
enum Currency : int32_t {
    Gems = GT_DIAMOND,
    Gold = GT_GOLD,
    Crystals = GT_CRYSTAL,
    LadderCoins = GT_TIANTICOIN,
    Medals = 2202
};

// The rows below fill this by position, so a new field belongs at the end, with a default.
struct Ware {
    int32_t id;
    Shop shop;
    int32_t goods;
    Currency currency;
    int32_t price;
    int32_t special = 0; // in place of the price
    int32_t most = 0;    // for each role; 0: any number
    bool isHot = false;
    int64_t time = 0; // for which it is offered, in milliseconds
};

// Ware 7 costs 90 instead of 180 and can be bought once; ware 6 is offered for 130 minutes from
// the role's own start. Ids must be unique, since purchases are looked up and counted by them, and
// prices above 0, since Sell divides by them.
constexpr Ware Wares[] = {{1, Premium, 2001, Gems, 30, 0, 0, true},
                          {2, Premium, 2003, Gems, 60, 45},
                          {3, Premium, 2004, Gems, 100, 0, 3},
                          {4, Premium, 2002, Gold, 1500},
                          {5, Premium, 8017, Gold, 800},
                          {6, Premium, 8088, Crystals, 20, 0, 0, false, 130 * Minute},
                          {7, Premium, 2008, Gems, 180, 90, 1},
                          {8, Premium, 2421, Gems, 30},
                          {9, Premium, 8086, LadderCoins, 20},
                          {21, Skins, 2007, Gems, 450, 0, 1, true},
                          {22, Skins, 2006, Gems, 600, 0, 1},
                          {23, Skins, 2005, Gold, 8000, 0, 5},
                          {24, Skins, 2009, Gems, 500, 0, 1},
                          {31, BattlePass, 2004, Medals, 1},
                          {32, BattlePass, 2003, Medals, 1},
                          {41, Activity, 2008, Gems, 180, 90, 5, true},
                          {42, Activity, 8017, Gems, 10},
                          {43, Activity, 2790, Gems, 20}};

// The start is set when the entry is made, so timed offers run for each role by itself.
struct Purchases {
    std::map<int32_t, int32_t> counts; // by ware
    int64_t since = Now();             // the role knows the shop
};

// Clients know three of them by a number, from 1 on; 4 means all others.
int32_t CostTypeOf(Currency currency)
{
    // For ladder coins and medals find returns the end, position 3, which makes 4.
    constexpr Currency known[] = {Gems, Gold, Crystals};
    return static_cast<int32_t>(std::ranges::find(known, currency) - known) + 1;
}

int64_t TimeLeft(const Ware& ware, const Purchases& purchases)
{
    // Also 0 for a ware without a time, so callers look at ware.time before they take 0 for over.
    return std::max<int64_t>(0, purchases.since + ware.time - Now());
}

// Of a skin's parts no more than the role lacks.
int32_t NumberLeft(const Ware& ware, const Goods& goods, Role& role)
{
    // Means something just for wares with a limit; without one this is 0 or below, and callers
    // check most first. With 5 allowed and 2 bought, 3 are left; if the skin takes 5 parts and the
    // bag holds 3, it is 2.
    const int32_t left = ware.most - role.Kept<Purchases>().counts[ware.id];
    return SkinOf(goods) == 0 ? left : std::min(left, NumberForSkin(goods) - role.purse.Count(goods.id));
}

ShopItemBean Describe(const Ware& ware, const Goods& goods, Role& role)
{
    return {._name = goods._name,
            .itemId = ware.id,
            ._icon = goods._icon,
            .quality = goods.quality,
            .goodsId = ware.goods,
            .pri = ware.id,
            .isHot = ware.isHot,
            .costType = CostTypeOf(ware.currency),
            .isDiscount = ware.special > 0,
            .originalPrice = ware.price,
            .specialPrice = ware.special,
            .isLimitTime = ware.time > 0,
            .remainTime = static_cast<int32_t>(TimeLeft(ware, role.Kept<Purchases>()) / 1000),
            .isLimitSingleCnt = ware.most > 0,
            .remainSingleCnt = NumberLeft(ware, goods, role),
            .costGoodsId = ware.currency};
}

// Nothing more for a skin that the role has, or can unlock with what is in its bag.
bool IsOffered(const Ware& ware, const TGoods& goods, Role& role)
{
    // The goods of each ware have to be in the table, as the row is read without a check.
    const int32_t skin = SkinOf(*goods.Get(ware.goods));
    // Several goods may belong to one skin, so all of them are searched: enough parts of any one
    // hide the ware.
    return skin == 0 ||
           (!role.Kept<Wardrobe>().HasForEver(skin) && std::ranges::none_of(goods._data, [&](const Goods& each) {
               return SkinOf(each) == skin && role.purse.Count(each.id) >= NumberForSkin(each);
           }));
}

void Sell(const TGoods& goods, Role& role, const LobbyPurchaseItemReq::Data& request, Peer& client)
{
    const auto refuse = [&](int32_t code) { Refuse<LobbyPurchaseItemReq>(client, code); };
    Purchases& purchases = role.Kept<Purchases>();
    const auto ware = std::ranges::find(Wares, request.itemId, &Ware::id);
    const int32_t count = request.purchaseCnt;
    // A count below 1 must not get further, or the price would be 0 or negative.
    if (ware == std::end(Wares) || count < 1) return refuse(SoldOut);
    const bool isOver = ware->time > 0 && TimeLeft(*ware, purchases) == 0;
    if (isOver || (ware->most > 0 && count > NumberLeft(*ware, *goods.Get(ware->goods), role))) return refuse(SoldOut);
    const int32_t price = ware->special > 0 ? ware->special : ware->price;
    // Keeps price * count within 32 bits: at a price of 30 the most is 71582788.
    if (count > std::numeric_limits<int32_t>::max() / price) return refuse(SoldOut);
    // The last thing that can refuse. Goods and count follow it, so a purchase that fails leaves
    // no trace in either.
    if (const int32_t refusal = Pay(role, {{ware->currency, price * count}})) return refuse(refusal);
    Give(role, {{ware->goods, count}});
    purchases.counts[ware->id] += count;
    client.Send<LobbyPurchaseItemRep>({.purchaseList = {Share(PurchaseResult{.itemId = ware->goods, .cnt = count})}});
}

}

static const Feature shop([](World& world) {
    const auto goods = std::make_shared<const TGoods>(world.content.ReadTable<TGoods>("tgoods"));
    world.On<LobbyShopListReq>([goods](const auto& request, Role& role, Peer& client) {
        LobbyShopListRep::Data reply;
        // Wares whose time is over are still listed, with 0 seconds left; Sell is what refuses
        // them.
        for (const Ware& ware : Wares)
            if (ware.shop == request.type && IsOffered(ware, *goods, role))
                reply.shopItemList.push_back(Share(Describe(ware, *goods->Get(ware.goods), role)));
        // All five balances go out, whichever shop was asked for.
        for (const Currency currency : {Gems, Gold, Crystals, LadderCoins, Medals})
            reply.goodsMap[currency] = static_cast<float>(role.purse.Count(currency));
        client.Send<LobbyShopListRep>(reply);
    });
    world.On<LobbyPurchaseItemReq>(
        [goods](const auto& request, Role& role, Peer& client) { Sell(*goods, role, request, client); });
});

}
