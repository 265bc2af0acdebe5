#include "config/tables/Lists.h"
#include "config/tables/battlefield_reward.h"
#include "protocol/messages/ls/bubble_gift.h"
#include "standin/world/Feature.h"
#include "standin/world/Payments.h"
#include "standin/world/Refusals.h"

#include <algorithm>
#include <set>

// Gift packs of the battlefields. Everybody's level there is high enough for all of it.

namespace standin {

using namespace qv;

namespace {

constexpr int32_t BattleGift = 3; // among the items of the store

struct GiftPacks {
    std::set<int32_t> bought;
    std::map<int32_t, std::vector<int32_t>> taken; // levels, by pack
};

struct Tables {
    TBattlefieldGiftpackage packs;
    TBattlefieldGiftpackageInfo levels;
};

// Gems may take the place of goods, but something has to be paid.
bool Pay(Role& role, const BattlefieldGiftpackage& pack, const qvio::Map<int32_t, int32_t>& offered)
{
    if (pack.dollar > 0) return false;
    if (pack.itemNum == 0) return role.purse.Pay({{GT_DIAMOND, pack.diamond}});
    Purse::Goods goods;
    for (const auto& [id, count] : offered)
        goods[id] = count;
    return !goods.empty() && role.purse.Pay(goods);
}

int32_t Take(Role& role, const Tables& tables, const GiftRecieveReq::Data& request)
{
    GiftPacks& mine = role.Kept<GiftPacks>();
    auto& taken = mine.taken[request.giftId];
    if (!mine.bought.contains(request.giftId)) return NotUsable;
    for (const int32_t level : request.levels) {
        const auto* row = tables.levels.Get({.id = request.giftId, .level = level});
        if (!row || std::ranges::find(taken, level) != taken.end()) return NotUsable;
        for (const auto& [id, count] : config::ReadGoods(row->prize(), '|', ','))
            role.purse.Add({{id, count}});
        taken.push_back(level);
    }
    return 0;
}

}

static const Feature battleGifts([](World& world) {
    const auto tables = std::make_shared<const Tables>(
        Tables{world.content.ReadTable<TBattlefieldGiftpackage>("tbattlefield_giftpackage"),
               world.content.ReadTable<TBattlefieldGiftpackageInfo>("tbattlefield_giftpackage_info")});
    world.Kept<Deliveries>()[BattleGift] = [](Role& role, const PayPrototype& item) {
        role.Kept<GiftPacks>().bought.insert(item.productId);
    };
    world.On<GiftPackageRecieveListReq>([](const auto& request, Role& role, Peer& client) {
        GiftPacks& mine = role.Kept<GiftPacks>();
        client.Send<GiftPackageRecieveListRep>(
            {.recieveList = mine.taken[request.giftId], .bought = mine.bought.contains(request.giftId)});
    });
    world.On<GiftPackageBuyReq>([tables](const auto& request, Role& role, Peer& client) {
        const BattlefieldGiftpackage* pack = tables->packs.Get(request.giftId);
        const bool isPaid = pack && Pay(role, *pack, request.goodsMap);
        if (isPaid) role.Kept<GiftPacks>().bought.insert(pack->id);
        client.Send<GiftPackageBuyRep>({.code = isPaid ? 0 : static_cast<int32_t>(LackGem)});
    });
    world.On<GiftRecieveReq>([tables](const auto& request, Role& role, Peer& client) {
        client.Send<GiftRecieveRep>({.code = Take(role, *tables, request)});
    });
    world.On<RefreshGiftReq>([](const auto&, Role&, Peer& client) { client.Send<RefreshGiftRep>({}); });
});

}
