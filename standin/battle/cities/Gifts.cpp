#include "config/tables/Lists.h"
#include "config/tables/battlefield_reward.h"
#include "protocol/messages/ls/bubble_gift.h"
#include "standin/battle/BattleServer.h"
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
int32_t PayFor(Player& player, const BattlefieldGiftpackage& pack, const qvio::Map<int32_t, int32_t>& offered)
{
    if (pack.dollar > 0) return NotForSale;
    if (pack.itemNum == 0) return Pay(player, {{GT_DIAMOND, pack.diamond}});
    Purse::Goods goods;
    for (const auto& [id, count] : offered)
        goods[id] = count;
    return goods.empty() ? int32_t{LackItems} : Pay(player, goods);
}

int32_t Take(Player& player, const Tables& tables, const GiftRecieveReq::Data& request)
{
    GiftPacks& mine = player.role.Kept<GiftPacks>();
    auto& taken = mine.taken[request.giftId];
    if (!mine.bought.contains(request.giftId)) return NotUsable;
    for (const int32_t level : request.levels) {
        const auto* row = tables.levels.Get({.id = request.giftId, .level = level});
        if (!row || std::ranges::find(taken, level) != taken.end()) return NotUsable;
        for (const auto& [id, count] : config::ReadGoods(row->prize(), '|', ','))
            Give(player, {{id, count}});
        taken.push_back(level);
    }
    return 0;
}

}

static const BattleFeature battleGifts([](BattleServer& server) {
    const auto tables = std::make_shared<const Tables>(
        Tables{server.content.ReadTable<TBattlefieldGiftpackage>("tbattlefield_giftpackage"),
               server.content.ReadTable<TBattlefieldGiftpackageInfo>("tbattlefield_giftpackage_info")});
    server.world.Kept<Deliveries>()[BattleGift] = [](Role& role, const PayPrototype& item) {
        role.Kept<GiftPacks>().bought.insert(item.productId);
    };
    server.On<GiftPackageRecieveListReq>([](const auto& request, Player& player, Peer& client) {
        GiftPacks& mine = player.role.Kept<GiftPacks>();
        client.Send<GiftPackageRecieveListRep>(
            {.recieveList = mine.taken[request.giftId], .bought = mine.bought.contains(request.giftId)});
    });
    server.On<GiftPackageBuyReq>([tables](const auto& request, Player& player, Peer& client) {
        const BattlefieldGiftpackage* pack = tables->packs.Get(request.giftId);
        const int32_t refusal = pack ? PayFor(player, *pack, request.goodsMap) : int32_t{NotForSale};
        if (refusal == 0) player.role.Kept<GiftPacks>().bought.insert(pack->id);
        client.Send<GiftPackageBuyRep>({.code = refusal});
    });
    server.On<GiftRecieveReq>([tables](const auto& request, Player& player, Peer& client) {
        client.Send<GiftRecieveRep>({.code = Take(player, *tables, request)});
    });
    server.On<RefreshGiftReq>([](const auto&, Player&, Peer& client) { client.Send<RefreshGiftRep>({}); });
});

}
