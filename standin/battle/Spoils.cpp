/*
 * Hands out what a player earns during a battle apart from its goals: bounties for beaten raiders,
 * goods from special cities every few minutes, and a reward once a day. CountSpecialCities is the
 * base for both the deliveries and the overview that a client can ask for. Products are told
 * through TellOfProducts, which also notes the number told, so that WatchProducts speaks up only
 * when the stock has changed since. The daily reward is found by FindDayReward and marked as taken
 * in the role's own records.
 */
#include "config/tables/Lists.h"
#include "config/tables/Places.h"
#include "config/tables/battlefield.h"
#include "config/tables/battlefield_reward.h"
#include "protocol/messages/client/change.h"
#include "protocol/messages/ls/battlearrange.h"
#include "protocol/messages/ls/battlefield.h"
#include "protocol/messages/ls/market.h"
#include "protocol/messages/ls/nuclearcity.h"
#include "standin/battle/BattleServer.h"
#include "standin/world/Refusals.h"
#include "standin/world/RoleBattles.h"

#include <algorithm>

// What a battle brings beside its goals: for beaten raiders, from special cities, and for each day.

namespace standin {

using namespace qv;

constexpr int32_t ProductsEvery = 5; // minutes: what special cities bring in a period
constexpr int32_t Cheer = 301;       // a buff: what officers say
constexpr int64_t OnItsWay = 1000;   // milliseconds: clients show what has come this moment

// The bounty is for raiders only, but the cheer follows any victory.
static void GiveSpoils(Player& player, const EnterAttr& beaten)
{
    if (MapObjId::isNpc(beaten.id.owner)) {
        Give(player, {{GT_MONEY, Bounty}});
        player.Tell<TKillNpcrewardRes>({.goods = {{GT_MONEY, Bounty}}, .pos = beaten.curpos});
    }
    // Without officers there is nobody to cheer.
    if (player.staff.officers.empty()) return;
    // One troop is enough: the first of the player's own that can move and has the beaten one
    // within its view radius.
    const auto near = std::ranges::find_if(player.field.Units(), [&](const Unit& unit) {
        return unit.state.id.owner == player.roleId && unit.state.objAttr.speed > 0 &&
               Distance(unit.state.curpos, beaten.curpos) < unit.state.objAttr.viewRadius;
    });
    if (near != player.field.Units().end()) player.Tell<NotifyBuffActive>({.objId = near->state.id, .buffId = Cheer});
}

// Counts by rule, and only rules that have a row in cityRules. BringProducts relies on this when
// it uses the row without asking again. Rules of which the side holds no city are missing from the
// result.
std::map<int32_t, int32_t> BattleServer::CountSpecialCities(const Player& player) const
{
    std::map<int32_t, int32_t> counts;
    for (const auto& territory : player.field.land.Territories()) {
        const Unit* city = player.field.land.CityAt(territory);
        if (!city || !player.side.Holds(city->state.id.owner)) continue;
        const auto* row = cities.Get({player.battle.row.mapFile(), territory.id});
        if (row && cityRules.Get(row->cityRule)) counts[row->cityRule]++;
    }
    return counts;
}

// Gives null if the battle has no daily reward, if today's is taken, or if no row covers the
// player's rank. Otherwise the pointer leads into the server's table and is not the caller's to
// free.
const BattlefieldDayReward* BattleServer::FindDayReward(const Player& player) const
{
    // Days are whole numbers counted from 1970, so a new one begins at midnight UTC and not 24
    // hours after the last reward.
    const bool isTaken = player.role.Kept<RoleBattles>().rewardedOn == Now() / Day;
    if (!player.battle.row.dayReward || isTaken) return nullptr;
    const int32_t rank = RankOf(player).rank;
    const auto reward = std::ranges::find_if(dayRewards._data, [&](const BattlefieldDayReward& each) {
        return each.id == player.battle.row.id && config::Places::Read(each.rank()).Has(rank);
    });
    return reward == dayRewards._data.end() ? nullptr : &*reward;
}

static int32_t CountProducts(const Player& player)
{
    return player.battle.product > 0 ? StockOf(player)[player.battle.product] : 0;
}

namespace {

// The number the client knows. It starts at 0, so a player without products gets no message.
struct ToldProducts {
    int32_t count = 0;
};

}

// Notes the count as told, so its result has to be sent. Dropping it would keep WatchProducts
// silent about that change.
static LogicSpecialProductRes::Data TellOfProducts(Player& player)
{
    const int64_t passed = (Now() - player.battle.start) / Minute;
    const int32_t count = player.Kept<ToldProducts>().count = CountProducts(player);
    // The division cuts off the unfinished period: after 13 minutes, 13 / 5 * 5 gives 10, and the
    // last delivery was 10 minutes after the start.
    return {.productGoods = count,
            .produceLastTime = player.battle.start + passed / ProductsEvery * ProductsEvery * Minute,
            .period = ProductsEvery};
}

// They lie in a city, and go with it.
static void WatchProducts(Player& player)
{
    if (player.Kept<ToldProducts>().count != CountProducts(player))
        player.Tell<LogicSpecialProductRes>(TellOfProducts(player));
}

static void BringProducts(const BattleServer& server, Player& player)
{
    // Called once a minute, it lets only every fifth through: minute 10 delivers, 11 to 14 don't.
    if ((Now() - player.battle.start) / Minute % ProductsEvery != 0) return;
    // Each city brings the full amount of its rule, so two cities at 30 bring 60.
    for (const auto& [rules, count] : server.CountSpecialCities(player))
        for (const auto& [goods, each] : config::ReadGoods(server.cityRules.Get(rules)->produceGoods(), ',', '|'))
            Give(player, {{goods, count * each}});
    // After the goods are given, so that the count includes them and WatchProducts doesn't tell
    // the same change again.
    LogicSpecialProductRes::Data products = TellOfProducts(player);
    // Replaces the calculated time with one just ahead of now.
    products.produceLastTime = Now() + OnItsWay;
    player.Tell<LogicSpecialProductRes>(products);
}

static const BattleFeature spoils([](BattleServer& server) {
    server.OnVictory(GiveSpoils);
    server.EachMinute([&server](Player& player) { BringProducts(server, player); });
    server.EachSecond(WatchProducts);
    server.On<LogicSpecialProductReq>(
        [](const auto&, Player& player, Peer& client) { client.Send<LogicSpecialProductRes>(TellOfProducts(player)); });

    server.On<LogicSpecialProductInfoReq>([&server](const auto&, Player& player, Peer& client) {
        LogicSpecialProductInfoRes::Data reply;
        for (const auto& [rules, count] : server.CountSpecialCities(player))
            reply.cityMap[rules] = count;
        client.Send<LogicSpecialProductInfoRes>(reply);
    });

    // Whoever comes back to a battle is told how he stood. Others have it with the result.
    server.On<BattlefiledDayRewardReq>([&server](const auto&, Player& player, Peer& client) {
        // The reward is shown as still open, since FindDayReward gives none that has been taken.
        const BattlefieldDayReward* reward = player.staff.hasComeBack ? server.FindDayReward(player) : nullptr;
        if (!reward) return client.Send<BattlefiledDayRewardRes>({});
        const LogicMemnberRankInfo own = RankOf(player);
        client.Send<BattlefiledDayRewardRes>({.data = Now(),
                                              .rank = own.rank,
                                              .integral = own.totalScore,
                                              .diamond = reward->diamond,
                                              .crystal = reward->crystal,
                                              .gold = reward->gold,
                                              .exp = reward->exp,
                                              .state = false,
                                              ._goods = reward->_goods});
    });
    server.On<BattlefieldDayRewardReceiveReq>([&server](const auto&, Player& player, Peer& client) {
        const BattlefieldDayReward* reward = server.FindDayReward(player);
        if (!reward) return client.Send<BattlefieldDayRewardReceiveRes>({.retCode = NothingToClaim});
        for (const config::GoodsCount& each : reward->Goods())
            Give(player, {{each.goodsId, each.count}});
        // From here on FindDayReward finds nothing until the next day, so a repeated request gets
        // NothingToClaim. Close sets the same mark, which keeps the reward from coming again with
        // the result.
        player.role.Kept<RoleBattles>().rewardedOn = Now() / Day;
        client.Send<BattlefieldDayRewardReceiveRes>({});
    });
});

}
