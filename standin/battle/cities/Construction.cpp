#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/build.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/facilities.h"
#include "standin/battle/BattleServer.h"
#include "standin/world/Refusals.h"

#include <algorithm>

// What the player builds.

namespace standin {

using namespace qv;
using qvio::Share;
using qvio::Shared;

constexpr int32_t BunkerPrice = 300;
constexpr float BuildingTime = 8; // seconds
constexpr float FacilityHalf = 16;

static Shared<CreateUnitInfo> Offer(const Battlefield& field, int32_t weapon, int32_t money, int32_t steel,
                                    int32_t most)
{
    const auto count = std::ranges::count(field.Units(), weapon,
                                          [](const Battlefield::Unit& unit) { return unit.state.objAttr.weaType; });
    return Share(CreateUnitInfo{.type = weapon,
                                .state = {ToBuildState::can},
                                .money = money,
                                .time = BuildingTime,
                                .ress = {{3, steel}},
                                .currnum = static_cast<int32_t>(count),
                                .maxnum = most,
                                .costFacilityPoint = 1,
                                .costKind = static_cast<int32_t>(count)});
}

void Battlefield::Construct(Side& side, int32_t weapon, const Vector2D& place)
{
    const CombatWeaponInfo* row = weapons.Get(weapon);
    if (!row) return;
    Unit& site = Add(side, *row, place);
    site.state.id.instance = side.nextInstance++;
    site.state.objAttr.curHp = 1;
    StartWork(site, MapObjState::Buiding, BuildingTime,
              [](Unit& done) { done.state.objAttr.curHp = done.state.objAttr.maxHp; });
}

static FacilityListInfoRes::Data FacilitiesOf(const Battlefield& field, int64_t owner, int32_t money)
{
    FacilityListInfoRes::Data list{.money = money, .maxPoint = 10};
    for (const Battlefield::Unit& unit : field.Units()) {
        const EnterAttr& state = unit.state;
        if (state.id.owner != owner || state.objAttr.weaType != Battlefield::Bunker) continue;
        list.buildInfoMap[state.id] = Share(FacilityBuildInfo{.id = state.id.instance,
                                                              ._name = state.name(),
                                                              .level = state.level,
                                                              .currHp = state.objAttr.curHp,
                                                              .maxHp = state.objAttr.maxHp,
                                                              .state = state.objAttr.curState.value,
                                                              .weapType = Battlefield::Bunker,
                                                              .mapObjId = state.id,
                                                              .campId = state.campId,
                                                              .gangId = state.gangId,
                                                              .pos = state.curpos});
    }
    return list;
}

void BattleServer::AnswerConstruction(Answers& answers)
{
    const auto list = [](const Player& player, Peer& client, Shared<CreateUnitInfo> offer) {
        client.Send<BuildingListRes>({.money = player.role.purse.Count(GT_MONEY),
                                      .people = 1200,
                                      .maxPoint = 10,
                                      .usedPoint = offer->costKind,
                                      .ress = {{3, 1200}},
                                      .createUnitInfoList = {std::move(offer)}});
    };
    On<BuildBuildingListReq>(answers, [list](const auto&, Player& player, Peer& client) {
        list(player, client, Offer(player.field, Battlefield::Camp, BuildingPrice, 100, 5));
    });
    On<FacilitiesListReq>(answers, [list](const auto& request, Player& player, Peer& client) {
        if (request.type == FacilitiesListReq::InternalAffair)
            return client.Send<FacilityListInfoRes>(
                FacilitiesOf(player.field, player.side.id, player.role.purse.Count(GT_MONEY)));
        list(player, client, Offer(player.field, Battlefield::Bunker, BunkerPrice, 200, 8));
    });
    On<CreateCommonBuildingReq>(answers, [](const auto& order, Player& player, Peer& client) {
        if (!player.role.purse.Pay({{GT_MONEY, order.type == Battlefield::Bunker ? BunkerPrice : BuildingPrice}}))
            return client.Send<RequestRes>({.reqType = CreateCommonBuildingReq::PROTOCOL_TYPE, .ret = LackMoney});
        if (order.armyId == MapObjId()) return player.field.Construct(player.side, order.type, order.pos);
        player.field.Assign(player.side,
                            {.army = order.armyId,
                             .weapon = order.type,
                             .place = {order.pos.x + FacilityHalf, order.pos.y + FacilityHalf}},
                            order.priority == 1);
    });
}

}
