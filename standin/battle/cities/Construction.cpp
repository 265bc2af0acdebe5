#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/build.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/facilities.h"
#include "standin/battle/BattleServer.h"
#include "standin/battle/Depot.h"
#include "standin/battle/Prices.h"
#include "standin/world/Refusals.h"

#include <algorithm>
#include <array>
#include <span>

// What the player can build.

namespace standin {

using namespace qv;
using qvio::Share;
using qvio::Shared;

static Shared<CreateUnitInfo> Offer(const Battlefield& field, int64_t owner, int32_t weapon)
{
    constexpr int32_t Most = 8;
    Purse::Goods price = PriceOfNew(weapon);
    const auto count = std::ranges::count_if(field.Units(), [=](const Unit& unit) {
        return unit.state.id.owner == owner && unit.state.objAttr.weaType == weapon;
    });
    return Share(CreateUnitInfo{.type = weapon,
                                .state = {ToBuildState::can},
                                .money = price[GT_MONEY],
                                .time = Works::BuildingTime,
                                .ress = {{GT_STEEL, price[GT_STEEL]}},
                                .currnum = static_cast<int32_t>(count),
                                .maxnum = Most,
                                .costFacilityPoint = 1,
                                .costKind = static_cast<int32_t>(count)});
}

int32_t Pay(Player& player, const Purse::Goods& cost)
{
    Depot& depot = player.battle.Kept<Depots>()[player.roleId];
    Purse::Goods fromPurse, fromCities;
    for (const auto& [id, count] : cost)
        (depot.goods.contains(id) ? fromCities : fromPurse)[id] = count;
    for (const auto& [id, count] : fromCities)
        if (count < 0 || depot.goods[id] < count) return LackGoods;
    if (!player.role.purse.Pay(fromPurse)) return LackMoney;
    for (const auto& [id, count] : fromCities)
        depot.Take(id, count);
    return 0;
}

void GiveBack(Player& player, const Purse::Goods& paid)
{
    auto& stock = player.battle.Kept<Depots>()[player.roleId].goods;
    for (const auto& [id, count] : paid)
        stock.contains(id) ? void(stock[id] += count) : player.role.purse.Add({{id, count}});
}

static FacilityListInfoRes::Data FacilitiesOf(const Battlefield& field, int64_t owner, int32_t money)
{
    FacilityListInfoRes::Data list{.money = money, .maxPoint = 10};
    for (const Unit& unit : field.Units()) {
        const EnterAttr& state = unit.state;
        if (state.id.owner != owner || state.objAttr.weaType != Weapon::Bunker) continue;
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

static const BattleFeature construction([](BattleServer& server) {
    const auto list = [](Player& player, Peer& client, std::span<const int32_t> weapons) {
        Depot& depot = player.battle.Kept<Depots>()[player.roleId];
        BuildingListRes::Data reply{.money = player.role.purse.Count(GT_MONEY),
                                    .people = depot.goods[GT_PEOPLE],
                                    .maxPoint = 10,
                                    .ress = {{GT_STEEL, depot.goods[GT_STEEL]}}};
        for (const int32_t weapon : weapons)
            reply.createUnitInfoList.push_back(Offer(player.field, player.roleId, weapon));
        reply.usedPoint = reply.createUnitInfoList.front()->costKind;
        client.Send<BuildingListRes>(reply);
    };
    server.On<BuildBuildingListReq>(
        [list](const auto&, Player& player, Peer& client) { list(player, client, Buildings); });
    server.On<FacilitiesListReq>([list](const auto& request, Player& player, Peer& client) {
        if (request.type == FacilitiesListReq::InternalAffair)
            return client.Send<FacilityListInfoRes>(
                FacilitiesOf(player.field, player.side.id, player.role.purse.Count(GT_MONEY)));
        list(player, client, std::array{Weapon::Bunker});
    });
});

}
