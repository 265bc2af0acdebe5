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

namespace {

constexpr int32_t FirstItem = 2001; // smaller ids are kinds of money
constexpr int32_t OneHour = 2003;   // shortens research

// Puts it into the purse, and tells of it as its reply does.
template <class Reply>
void Give(Role& role, const Purse::Goods& gains, Reply& reply)
{
    role.purse.Add(gains);
    for (const auto& [id, number] : gains) {
        if (id == GT_GOLD)
            reply.money += number;
        else if (id == GT_DIAMOND)
            reply.diamond += number;
        else
            reply.goods[id] += number;
    }
}

bool IsSkin(const Goods& goods)
{
    return goods.vKey() == "skin" || goods.vKey() == "skin_fragment";
}

// A skin takes all its parts at once.
bool Unlock(Role& role, const Goods& goods, int32_t number)
{
    const int32_t needed = goods.vKey() == "skin" ? 1 : static_cast<int32_t>(goods.vVal);
    const auto numbers = config::ReadInts(goods.vVals(), ',');
    if (numbers.empty() || number < needed || !role.purse.Pay({{goods.id, needed}})) return false;
    role.Kept<Wardrobe>().skins[numbers.back()] = Wardrobe::ForEver;
    return true;
}

void Use(Role& role, const Goods& goods, int32_t number, Peer& client)
{
    LobbyExchangeGoodsRep::Data reply{.goodId = goods.id, .goodsType = goods.goodsType};
    if (IsSkin(goods)) {
        if (!Unlock(role, goods, number)) return Refuse<LobbyExchangeGoodsReq>(client, TooFewParts);
    } else {
        if (number < 1 || goods.canUse != 1 || !role.purse.Pay({{goods.id, number}}))
            return Refuse<LobbyExchangeGoodsReq>(client, NotUsable);
        Purse::Goods gains;
        for (const auto& [id, count] : config::ReadGoods(goods.returnGoods(), '|', ';'))
            gains[id] += count * number;
        Give(role, gains, reply);
        if (goods.id == OneHour) role.Kept<StudyTime>().left += int64_t{number} * 3'600'000;
    }
    reply.techTreeFreeTime = role.Kept<StudyTime>().left;
    client.Send<LobbyExchangeGoodsRep>(reply);
}

void Choose(Role& role, const Goods& goods, const LobbySelectExchangeGoodsReq::Data& request, Peer& client)
{
    LobbySelectExchangeGoodsRep::Data reply{.goodId = goods.id, .goodNum = request.goodNum};
    const auto options = config::ReadGoods(goods.vVals(), '|', ';');
    const auto refuse = [&] { Refuse<LobbySelectExchangeGoodsReq>(client, NotUsable); };
    Purse::Goods gains;
    int32_t chosen = 0;
    for (const auto& [id, times] : request.goods) {
        const auto option = std::ranges::find(options, id, &config::GoodsCount::goodsId);
        if (option == options.end() || times < 1 || times > request.goodNum) return refuse();
        gains[id] = option->count * times;
        chosen += times;
    }
    if (chosen < 1 || chosen != request.goodNum || !role.purse.Pay({{goods.id, chosen}})) return refuse();
    Give(role, gains, reply);
    client.Send<LobbySelectExchangeGoodsRep>(reply);
}

void TakeApart(Role& role, const Goods& goods, int32_t portions, Peer& client)
{
    const auto portion = config::ReadInts(goods.dismantleGoods(), ';');
    if (portion.size() < 3 || portions < 1 || !role.purse.Pay({{goods.id, portion[0] * portions}}))
        return Refuse<LobbyDismantleGoodsReq>(client, NotUsable);
    role.purse.Add({{portion[1], portion[2] * portions}});
    client.Send<LobbyDismantleGoodsRep>({.returnGoodId = portion[1], .returnGoodNum = portion[2] * portions});
}

void Sell(Role& role, const Goods& goods, int32_t number, Peer& client)
{
    if (goods.price <= 0 || number < 1 || !role.purse.Pay({{goods.id, number}}))
        return Refuse<LobbySoldGoodsReq>(client, NotForSale);
    const int32_t earned = goods.price * number;
    role.purse.Add({{GT_MONEY, earned}});
    client.Send<LobbySoldGoodsRep>({.money = earned});
}

}

static const Feature bag([](World& world) {
    const auto goods = std::make_shared<const TGoods>(world.content.ReadTable<TGoods>("tgoods"));
    world.On<UpdateGemReq>([](const auto&, Role& role, Peer&) { role.purse.onChange(); });
    world.On<LobbyBagListReq>([goods](const auto&, Role& role, Peer& client) {
        LobbyBagListRep::Data reply;
        for (const auto& [id, number] : role.purse.All()) {
            const Goods* row = goods->Get(id);
            const bool isOfficer = row && row->goodsType == GT_OFFICER;
            if (id >= FirstItem && !isOfficer)
                reply.itemList.push_back(Share(OfficerBagBean{.itemId = id, .itemNum = number}));
        }
        client.Send<LobbyBagListRep>(reply);
    });
    world.On<LobbyExchangeGoodsReq>([goods](const auto& request, Role& role, Peer& client) {
        if (const Goods* row = goods->Get(request.goodId)) Use(role, *row, request.goodNum, client);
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
