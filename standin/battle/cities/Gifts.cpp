/*
 * Sells gift packs and hands out their prizes level by level. A pack gets into the role's set of
 * bought ones either by a purchase with goods and gems or through the delivery of a payment, and
 * both ways open the same prizes. Taking a prize checks that set, the player's level in the battle
 * and the levels already taken. The client is told once of the battlefield's packs without asking,
 * and again whenever it asks for a refresh.
 */
#include "config/tables/Lists.h"
#include "config/tables/battlefield_reward.h"
#include "config/tables/shop.h"
#include "protocol/messages/ls/bubble_gift.h"
#include "standin/battle/BattleServer.h"
#include "standin/world/Payments.h"
#include "standin/world/Refusals.h"

#include <algorithm>
#include <set>
#include <utility>

// Gift packs of the battlefields. Each level that a player reaches there brings something.

namespace standin {

using namespace qv;

namespace {

constexpr int32_t BattleGift = 3; // among the items of the store

// Kept with the role, unlike ToldOfGifts, which is kept with the player in the battle.
struct GiftPacks {
    std::set<int32_t> bought;
    std::map<int32_t, std::vector<int32_t>> taken; // levels, by pack
};

// In a battle.
struct ToldOfGifts {
    bool isDone = false;
};

struct Tables {
    TBattlefieldGiftpackage packs;
    TBattlefieldGiftpackageInfo levels;
    TLobbyShop shop;
};

// Gems take the place of goods that are missing.
int32_t PayFor(Player& player, const BattlefieldGiftpackage& pack, const TLobbyShop& shop)
{
    // A pack with a price in dollars isn't sold for goods, and no pack is sold twice.
    if (pack.dollar > 0 || player.role.Kept<GiftPacks>().bought.contains(pack.id)) return NotForSale;
    if (pack.itemNum == 0) return Pay(player, {{GT_DIAMOND, pack.diamond}});
    // With 10 items needed, 4 held and a shop price of 30, the player pays the 4 items and 6 * 30
    // = 180 gems. The shop's row is needed only when items are missing.
    const int32_t held = std::min(player.role.purse.Count(pack.itemId), pack.itemNum);
    const LobbyShop* ware = shop.Get(pack.itemId);
    if (held < pack.itemNum && !ware) return LackItems;
    return Pay(player, {{pack.itemId, held}, {GT_DIAMOND, ware ? (pack.itemNum - held) * ware->originalPrice : 0}});
}

int32_t Take(Player& player, const Tables& tables, const GiftRecieveReq::Data& request)
{
    GiftPacks& mine = player.role.Kept<GiftPacks>();
    auto& taken = mine.taken[request.giftId];
    if (!mine.bought.contains(request.giftId)) return NotUsable;
    // Each level is noted as soon as its prize is given, so one named twice in a request is
    // refused the second time. Levels before a refused one stay given and noted.
    for (const int32_t level : request.levels) {
        const auto* row = tables.levels.Get({.id = request.giftId, .level = level});
        if (!row || level > player.staff.level || std::ranges::find(taken, level) != taken.end()) return NotUsable;
        for (const auto& [id, count] : config::ReadGoods(row->prize(), '|', ','))
            Give(player, {{id, count}});
        taken.push_back(level);
    }
    return 0;
}

GiftPackageRecieveListRep::Data Describe(const Player& player, int32_t pack)
{
    GiftPacks& mine = player.role.Kept<GiftPacks>();
    return {.recieveList = mine.taken[pack], .bought = mine.bought.contains(pack)};
}

void TellPacks(const Tables& tables, Player& player)
{
    // Packs of other battlefields are left out.
    for (const BattlefieldGiftpackage& pack : tables.packs._data)
        if (pack.sceneId == player.battle.row.id) player.Tell<GiftPackageRecieveListRep>(Describe(player, pack.id));
}

// Clients offer a pack until they know that nothing is left. They remember that by the number of the battle, which
// servers before these have given, too.
void TellOnce(const Tables& tables, Player& player)
{
    // The order matters: while the side's player is expired the flag stays unset, so a later
    // second tries again.
    if (player.side.player.expired() || std::exchange(player.Kept<ToldOfGifts>().isDone, true)) return;
    TellPacks(tables, player);
}

}

static const BattleFeature battleGifts([](BattleServer& server) {
    // The handlers share these tables and keep them alive by holding the pointer.
    const auto tables = std::make_shared<const Tables>(
        Tables{server.content.ReadTable<TBattlefieldGiftpackage>("tbattlefield_giftpackage"),
               server.content.ReadTable<TBattlefieldGiftpackageInfo>("tbattlefield_giftpackage_info"),
               server.content.ReadTable<TLobbyShop>("tlobby_shop")});
    // Here the product's number serves as the number of the pack.
    server.world.Kept<Deliveries>()[BattleGift] = [](Role& role, const PayPrototype& item) {
        role.Kept<GiftPacks>().bought.insert(item.productId);
    };
    server.EachSecond([tables](Player& player) { TellOnce(*tables, player); });
    server.On<GiftPackageRecieveListReq>([](const auto& request, Player& player, Peer& client) {
        client.Send<GiftPackageRecieveListRep>(Describe(player, request.giftId));
    });
    server.On<GiftPackageBuyReq>([tables](const auto& request, Player& player, Peer& client) {
        const BattlefieldGiftpackage* pack = tables->packs.Get(request.giftId);
        const int32_t refusal = pack ? PayFor(player, *pack, tables->shop) : int32_t{NotForSale};
        // A refusal of 0 implies that the pack was found, so the pointer can be used. PayFor
        // itself notes nothing, hence the purchase is recorded here, after it has been paid.
        if (refusal == 0) player.role.Kept<GiftPacks>().bought.insert(pack->id);
        client.Send<GiftPackageBuyRep>({.code = refusal});
    });
    server.On<GiftRecieveReq>([tables](const auto& request, Player& player, Peer& client) {
        client.Send<GiftRecieveRep>({.code = Take(player, *tables, request)});
    });
    server.On<RefreshGiftReq>([tables](const auto&, Player& player, Peer& client) {
        client.Send<RefreshGiftRep>({});
        TellPacks(*tables, player);
    });
});

}
