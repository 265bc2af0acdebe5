/*
 * Answers the client's question about facilities, either with the bunkers that the player has or
 * with what can be built and what it costs. Both answers are worked out afresh from the units on
 * the field, so no count has to be kept in step with them. Facility points tie the two together:
 * the sum over units and work under way is sent next to the most that the server allows.
 */
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/build.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/facilities.h"
#include "standin/battle/BattleServer.h"
#include "standin/battle/Prices.h"
#include "standin/world/Refusals.h"

#include <algorithm>

// What the player's engineers can build.

namespace standin {

using namespace qv;
using qvio::Share;
using qvio::Shared;

// Counts by owner and kind alone, so a unit still being built or in ruins counts too once it is on
// the field.
static int32_t CountOwn(const Player& player, int32_t weapon)
{
    return static_cast<int32_t>(std::ranges::count_if(player.field.Units(), [&](const Unit& unit) {
        return unit.state.id.owner == player.roleId && unit.state.objAttr.weaType == weapon;
    }));
}

// Work under way counts from its start, not from its end. A unit worth 5 points that is rising to
// a level worth 3 more already counts as 8.
int32_t FacilityPointsOf(const Player& player)
{
    const Levels& levels = player.field.UnitLevels();
    int32_t points = 0;
    for (const Unit& unit : player.field.Units()) {
        if (unit.state.id.owner != player.roleId) continue;
        const int32_t weapon = unit.state.objAttr.weaType, level = unit.state.level;
        points += levels.PointsOf(weapon, level);
        if (Has(unit.state, MapObjState::Leveluping)) points += levels.PointsForNext(weapon, level);
        if (weapon != Weapon::Engineers) continue;
        // Planned work has no effect on the target's own level yet, so it is added from the queue
        // of the engineers. Repairs bring no level and therefore cost no points.
        for (const auto& job : player.field.engineers.QueueOf(player.side, unit.state.id).queueItem)
            if (job->type != FacilityWorkType::Repair)
                points += levels.PointsForNext(job->targetInfo.weapType, job->targetInfo.level);
    }
    return points;
}

static Shared<CreateUnitInfo> Offer(const Player& player, int32_t weapon)
{
    constexpr int32_t New = 1;
    const Levels& levels = player.field.UnitLevels();
    // Not const, because reading the money with [] may add an entry. WithoutMoney then takes the
    // rest, so that money isn't listed twice.
    Purse::Goods price = levels.PriceOf(weapon);
    // The state is the same for each offer. How many the player has and may have, and the points
    // used so far, go along as numbers.
    return Share(CreateUnitInfo{.type = weapon,
                                .state = {ToBuildState::can},
                                .money = price[GT_MONEY],
                                .time = Works::BuildingTime,
                                .ress = WithoutMoney(price),
                                .currnum = CountOwn(player, weapon),
                                .maxnum = MostOfAKind,
                                .costFacilityPoint = levels.PointsOf(weapon, New),
                                .costKind = FacilityPointsOf(player)});
}

static FacilityListInfoRes::Data FacilitiesOf(const Player& player, int32_t mostPoints)
{
    FacilityListInfoRes::Data list{.money = player.staff.money, .maxPoint = mostPoints};
    for (const Unit& unit : player.field.Units()) {
        const EnterAttr& state = unit.state;
        // Bunkers are the one kind listed here, while FacilityPointsOf adds up the player's units
        // of every kind.
        if (state.id.owner != player.roleId || state.objAttr.weaType != Weapon::Bunker) continue;
        list.buildInfoMap[state.id] = Share(FacilityBuildInfo{.id = state.id.instance,
                                                              ._name = state.name(),
                                                              .level = state.level,
                                                              .currHp = state.objAttr.curHp,
                                                              .maxHp = state.objAttr.maxHp,
                                                              .state = state.objAttr.curState.value,
                                                              .weapType = Weapon::Bunker,
                                                              .mapObjId = state.id,
                                                              .campId = state.campId,
                                                              .gangId = state.gangId,
                                                              .pos = state.curpos});
    }
    return list;
}

// Constructing this static object registers the handler, so nothing else in here has to call it.
static const BattleFeature construction([](BattleServer& server) {
    server.On<FacilitiesListReq>([&server](const auto& request, Player& player, Peer& client) {
        if (request.type == FacilitiesListReq::InternalAffair)
            return client.Send<FacilityListInfoRes>(FacilitiesOf(player, server.MostFacilityPoints(player)));
        // Being const, the stock is read with at(), which needs an entry for GT_PEOPLE in what
        // StockOf returns.
        const Purse::Goods stock = StockOf(player);
        client.Send<BuildingListRes>({.money = player.staff.money,
                                      .people = stock.at(GT_PEOPLE),
                                      .maxPoint = server.MostFacilityPoints(player),
                                      .usedPoint = FacilityPointsOf(player),
                                      .ress = WithoutMoney(stock),
                                      .createUnitInfoList = {Offer(player, Weapon::Bunker)}});
    });
});

}
