/*
 * Lists the goods in a role's purse and carries out what the lobby can do with them: use them,
 * choose from what they offer, take them apart or sell them. Each request finds its row in the
 * goods table and passes it to one function, which checks the request, lets Pay take the goods,
 * and then gives what they bring. That order is the rule throughout: Pay gives 0 or a reason to
 * refuse, and nothing may be given before it has succeeded.
 */
#include "config/tables/Lists.h"
#include "config/tables/goods.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/officer_bag.h"
#include "protocol/messages/ls/market.h"
#include "standin/goods/StudyTime.h"
#include "standin/goods/Wardrobe.h"
#include "standin/world/Feature.h"
#include "standin/world/Refusals.h"

#include <algorithm>

// What the lobby shows of a role's purse, and what can be done with it there.

namespace standin {

using namespace qv;
using qvio::Share;

// Gives the skin that the goods stand for, or 0 if they are no skin, which Use relies on to tell
// the two apart. The last number of vVals counts: "7,301" gives 301.
int32_t SkinOf(const Goods& goods)
{
    const bool isSkin = goods.vKey() == "skin" || goods.vKey() == "skin_fragment";
    const auto numbers = config::ReadInts(goods.vVals(), ',');
    return isSkin && !numbers.empty() ? numbers.back() : 0;
}

// How many pieces make up the skin: one if it is whole, otherwise as many parts as vVal says. It
// means something only for goods of which SkinOf isn't 0.
int32_t NumberForSkin(const Goods& goods)
{
    return goods.vKey() == "skin" ? 1 : static_cast<int32_t>(goods.vVal);
}

namespace {

constexpr int32_t FirstItem = 2001; // smaller ids are kinds of money
constexpr int32_t OneHour = 2003;   // shortens research

// Puts it into the purse, and tells of it as its reply does.
template <class Reply>
void GiveAndTell(Role& role, const Purse::Goods& gains, Reply& reply)
{
    Give(role, gains);
    for (const auto& [id, number] : gains) {
        if (id == GT_GOLD)
            reply.money += number;
        else if (id == GT_DIAMOND)
            reply.diamond += number;
        else
            reply.goods[id] += number;
    }
}

// Its parts would be lost on a skin that lies there whole.
bool IsWholeInBag(const Role& role, const TGoods& all, int32_t skin)
{
    // The whole skin is a different row from its parts, so the table is searched for goods that
    // lead to the same skin with a single piece.
    return std::ranges::any_of(all._data, [&](const Goods& each) {
        return SkinOf(each) == skin && NumberForSkin(each) == 1 && role.purse.Count(each.id) > 0;
    });
}

// A skin takes all its parts at once. Gives 0, or why not.
int32_t Unlock(Role& role, const TGoods& all, const Goods& goods, int32_t number)
{
    const int32_t needed = NumberForSkin(goods);
    if (role.Kept<Wardrobe>().HasForEver(SkinOf(goods))) return HasSkin;
    if (number < needed) return TooFewParts;
    if (needed > 1 && IsWholeInBag(role, all, SkinOf(goods))) return SkinIsInBag;
    // All checks come first and the wardrobe last, so a refusal changes neither purse nor
    // wardrobe. It takes what is needed, not what was named: of 45 parts offered for a skin of 30,
    // 15 stay.
    const int32_t refusal = Pay(role, {{goods.id, needed}});
    if (refusal == 0) role.Kept<Wardrobe>().skins[SkinOf(goods)] = Wardrobe::ForEver;
    return refusal;
}

// Skins go to the wardrobe and bring no goods; anything else is used up for what its row returns.
// Both ways end in the same reply, which carries the study time left even if it didn't change.
void Use(Role& role, const TGoods& all, const Goods& goods, int32_t number, Peer& client)
{
    LobbyExchangeGoodsRep::Data reply{.goodId = goods.id, .goodsType = goods.goodsType};
    if (SkinOf(goods) != 0) {
        if (const int32_t refusal = Unlock(role, all, goods, number))
            return Refuse<LobbyExchangeGoodsReq>(client, refusal);
    } else {
        const bool isUsable = number >= 1 && goods.canUse == 1;
        // Pay is called only for a usable row and a number of at least 1, so that zero or a
        // negative number can't reach the purse.
        if (const int32_t refusal = isUsable ? Pay(role, {{goods.id, number}}) : int32_t{NotUsable})
            return Refuse<LobbyExchangeGoodsReq>(client, refusal);
        Purse::Goods gains;
        // The row says what one piece returns. Using 3 of something that returns 20 gives 60, and
        // an id listed twice adds up.
        for (const auto& [id, count] : config::ReadGoods(goods.returnGoods(), '|', ';'))
            gains[id] += count * number;
        GiveAndTell(role, gains, reply);
        // Kept in milliseconds: 2 pieces add 7,200,000. The factor is widened first so that the
        // product is worked out in 64 bits.
        if (goods.id == OneHour) role.Kept<StudyTime>().left += int64_t{number} * 3'600'000;
    }
    reply.techTreeFreeTime = role.Kept<StudyTime>().left;
    client.Send<LobbyExchangeGoodsRep>(reply);
}

// Trades a number of pieces for as many picks from the options in vVals. The whole choice is
// checked before Pay, so a bad pick costs nothing, even if others before it were good.
void Choose(Role& role, const Goods& goods, const LobbySelectExchangeGoodsReq::Data& request, Peer& client)
{
    LobbySelectExchangeGoodsRep::Data reply{.goodId = goods.id, .goodNum = request.goodNum};
    const auto options = config::ReadGoods(goods.vVals(), '|', ';');
    const auto refuse = [&](int32_t why) { Refuse<LobbySelectExchangeGoodsReq>(client, why); };
    Purse::Goods gains;
    int32_t chosen = 0;
    for (const auto& [id, times] : request.goods) {
        const auto option = std::ranges::find(options, id, &config::GoodsCount::goodsId);
        if (option == options.end() || times < 1 || times > request.goodNum) return refuse(NotUsable);
        // An option counts once for each pick. For 3 pieces, one pick of an option of 10 and two
        // of an option of 5 give 10 of each.
        gains[id] = option->count * times;
        chosen += times;
    }
    // The picks have to use up exactly the number named, neither more nor fewer, because that is
    // what is paid.
    if (chosen < 1 || chosen != request.goodNum) return refuse(NotUsable);
    if (const int32_t refusal = Pay(role, {{goods.id, chosen}})) return refuse(refusal);
    GiveAndTell(role, gains, reply);
    client.Send<LobbySelectExchangeGoodsRep>(reply);
}

void TakeApart(Role& role, const Goods& goods, int32_t portions, Peer& client)
{
    // Three numbers: how many pieces a portion takes, what it gives, and how many of that. With
    // "10;500;3", two portions take 20 pieces and give 6 of goods 500.
    const auto portion = config::ReadInts(goods.dismantleGoods(), ';');
    const bool isPossible = portion.size() >= 3 && portions >= 1;
    // The size is checked before portion[0] is read; a row without these numbers can't be taken
    // apart.
    if (const int32_t refusal = isPossible ? Pay(role, {{goods.id, portion[0] * portions}}) : int32_t{NotUsable})
        return Refuse<LobbyDismantleGoodsReq>(client, refusal);
    Give(role, {{portion[1], portion[2] * portions}});
    client.Send<LobbyDismantleGoodsRep>({.returnGoodId = portion[1], .returnGoodNum = portion[2] * portions});
}

void Sell(Role& role, const Goods& goods, int32_t number, Peer& client)
{
    // A price of 0 marks goods that can't be sold. Otherwise it is the gold for one piece: 4
    // pieces at 50 bring 200.
    const bool isPossible = goods.price > 0 && number >= 1;
    if (const int32_t refusal = isPossible ? Pay(role, {{goods.id, number}}) : int32_t{NotForSale})
        return Refuse<LobbySoldGoodsReq>(client, refusal);
    const int32_t earned = goods.price * number;
    Give(role, {{GT_GOLD, earned}});
    client.Send<LobbySoldGoodsRep>({.money = earned});
}

}

static const Feature bag([](World& world) {
    const auto goods = std::make_shared<const TGoods>(world.content.ReadTable<TGoods>("tgoods"));
    // Sends no reply of its own; it runs the purse's onChange without changing the purse.
    world.On<UpdateGemReq>([](const auto&, Role& role, Peer&) { role.purse.onChange(); });
    world.On<LobbyBagListReq>([goods](const auto&, Role& role, Peer& client) {
        LobbyBagListRep::Data reply;
        for (const auto& [id, number] : role.purse.All()) {
            const Goods* row = goods->Get(id);
            const bool isOfficer = row && row->goodsType == GT_OFFICER;
            // Money and officers are left out of the list. Goods without a row count as no
            // officer, so they are still listed.
            if (id >= FirstItem && !isOfficer)
                reply.itemList.push_back(Share(OfficerBagBean{.itemId = id, .itemNum = number}));
        }
        client.Send<LobbyBagListRep>(reply);
    });
    world.On<LobbyExchangeGoodsReq>([goods](const auto& request, Role& role, Peer& client) {
        // Here and in the handlers below, the row is looked up first, as the functions take it by
        // reference. An id without a row ends the request with no reply.
        if (const Goods* row = goods->Get(request.goodId)) Use(role, *goods, *row, request.goodNum, client);
    });
    world.On<LobbySelectExchangeGoodsReq>([goods](const auto& request, Role& role, Peer& client) {
        if (const Goods* row = goods->Get(request.goodId)) Choose(role, *row, request, client);
    });
    world.On<LobbyDismantleGoodsReq>([goods](const auto& request, Role& role, Peer& client) {
        if (const Goods* row = goods->Get(request.orginalGoodsId)) TakeApart(role, *row, request.portionNum, client);
    });
    world.On<LobbySoldGoodsReq>([goods](const auto& request, Role& role, Peer& client) {
        if (const Goods* row = goods->Get(request.goodId)) Sell(role, *row, request.goodNum, client);
    });
});

}
