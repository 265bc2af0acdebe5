#include "config/tables/Lists.h"
#include "config/tables/battlefield.h"
#include "config/tables/battlefield_reward.h"
#include "protocol/messages/client/change.h"
#include "protocol/messages/ls/battlearrange.h"
#include "protocol/messages/ls/battlefield.h"
#include "protocol/messages/ls/market.h"
#include "protocol/messages/ls/nuclearcity.h"
#include "standin/battle/BattleServer.h"
#include "standin/world/Refusals.h"

#include <algorithm>

// What a battle brings beside its goals: for beaten raiders, from special cities, and for each day.

namespace standin {

using namespace qv;

constexpr int32_t OfACity = 20;      // special goods
constexpr int32_t ProductsEvery = 5; // minutes: the special goods of a period
constexpr int32_t Cheer = 301;       // a buff: what officers say
constexpr int64_t OnItsWay = 1000;   // milliseconds: clients show what has come this moment

static void GiveSpoils(Player& player, const EnterAttr& beaten)
{
    if (MapObjId::isNpc(beaten.id.owner)) {
        player.role.purse.Add({{GT_MONEY, Bounty}});
        player.role.Tell<TKillNpcrewardRes>({.goods = {{GT_MONEY, Bounty}}, .pos = beaten.curpos});
    }
    if (player.staff.officers.empty()) return;
    const auto near = std::ranges::find_if(player.field.Units(), [&](const Unit& unit) {
        return unit.state.id.owner == player.roleId && unit.state.objAttr.speed > 0 &&
               Distance(unit.state.curpos, beaten.curpos) < unit.state.objAttr.viewRadius;
    });
    if (near != player.field.Units().end())
        player.role.Tell<NotifyBuffActive>({.objId = near->state.id, .buffId = Cheer});
}

static void BringProducts(Player& player)
{
    if ((Now() - player.battle.start) / Minute % ProductsEvery != 0) return;
    player.staff.products += OfACity * player.field.land.CountCities(player.side);
    player.role.Tell<LogicSpecialProductRes>(
        {.productGoods = player.staff.products, .produceLastTime = Now() + OnItsWay, .period = ProductsEvery});
}

static const BattleFeature spoils([](BattleServer& server) {
    server.OnVictory(GiveSpoils);
    server.EachMinute(BringProducts);
    server.On<LogicSpecialProductReq>([](const auto&, Player& player, Peer& client) {
        const int64_t passed = (Now() - player.battle.start) / Minute;
        client.Send<LogicSpecialProductRes>(
            {.productGoods = player.staff.products,
             .produceLastTime = player.battle.start + passed / ProductsEvery * ProductsEvery * Minute,
             .period = ProductsEvery});
    });

    // Whoever comes back to a battle is told how he stood, once.
    const auto rewards = std::make_shared<const TBattlefieldDayReward>(
        server.content.ReadTable<TBattlefieldDayReward>("tbattlefield_day_reward"));
    const auto reward = [rewards](const Player& player) -> const BattlefieldDayReward* {
        const auto row = std::ranges::find(rewards->_data, player.battle.row.id, &BattlefieldDayReward::id);
        return player.staff.day == Staff::Over && row != rewards->_data.end() ? &*row : nullptr;
    };
    server.On<BattlefiledDayRewardReq>([reward](const auto&, Player& player, Peer& client) {
        const BattlefieldDayReward* row = reward(player);
        if (!row) return client.Send<BattlefiledDayRewardRes>({});
        const auto ranks = RankPlayers(player.battle);
        const auto own = std::ranges::find(ranks, player.roleId, [](const auto& each) { return each->roleId; });
        client.Send<BattlefiledDayRewardRes>({.data = Now(),
                                              .rank = (*own)->rank,
                                              .integral = (*own)->totalScore,
                                              .diamond = row->diamond,
                                              .crystal = row->crystal,
                                              .gold = row->gold,
                                              .exp = row->exp,
                                              .state = false,
                                              ._goods = row->_goods});
    });
    server.On<BattlefieldDayRewardReceiveReq>([reward](const auto&, Player& player, Peer& client) {
        const BattlefieldDayReward* row = reward(player);
        if (!row) return client.Send<BattlefieldDayRewardReceiveRes>({.retCode = NothingToClaim});
        Purse::Goods goods{{GT_DIAMOND, row->diamond}, {GT_CRYSTAL, row->crystal}, {GT_MONEY, row->gold}};
        for (const config::GoodsCount& each : config::ReadGoods(row->_goods, ';', '|'))
            goods[each.goodsId] += each.count;
        player.role.purse.Add(goods);
        player.staff.day = Staff::Paid;
        client.Send<BattlefieldDayRewardReceiveRes>({});
    });
});

}
