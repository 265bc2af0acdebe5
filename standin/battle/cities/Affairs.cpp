#include "config/GoodType.h"
#include "config/tables/shop.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/globallist_affairs.h"
#include "protocol/messages/ls/globallist_build.h"
#include "protocol/messages/ls/globallist_city.h"
#include "protocol/messages/ls/login.h"
#include "standin/battle/BattleServer.h"
#include "standin/battle/Depot.h"
#include "standin/battle/Prices.h"
#include "standin/battle/Reports.h"
#include "standin/battle/cities/AllianceLog.h"
#include "standin/world/Refusals.h"

#include <algorithm>

// What a player's country has, and what its cities build.

namespace standin {

using namespace qv;
using qvio::Share;
using qvio::Shared;

constexpr float Around = 200;     // a centre, to its buildings
constexpr int32_t CityType = 301; // army type
constexpr int32_t Permit = 2411;  // goods: another place in the waiting queue
constexpr int32_t Queues = 2;

struct Permits {
    int32_t places = 1;
};

static int32_t TypeOf(const TCombatWeaponInfo& weapons, const Battlefield::Unit& unit)
{
    return weapons.Get(unit.state.objAttr.weaType)->armyType;
}

// The centre and what stands around it.
static std::vector<const Battlefield::Unit*> BuildingsOf(const Battlefield& field, const TCombatWeaponInfo& weapons,
                                                         const Battlefield::Unit& centre)
{
    std::vector<const Battlefield::Unit*> buildings{&centre};
    for (const Battlefield::Unit& unit : field.Units()) {
        const int32_t type = TypeOf(weapons, unit);
        if (unit.state.id.owner != centre.state.id.owner || type < Battlefield::FirstBuilding ||
            type >= Battlefield::FirstFacility)
            continue;
        if (unit.city ? *unit.city == centre.state.id : Distance(unit.state.curpos, centre.state.curpos) < Around)
            buildings.push_back(&unit);
    }
    return buildings;
}

static CurrBuildInfo Describe(const Battlefield::Unit& unit)
{
    const EnterAttr& state = unit.state;
    Purse::Goods cost = PriceOfUpgrade(state.level);
    CurrBuildInfo info{.id = state.id.instance,
                       ._name = state._name,
                       .level = state.level,
                       .currHp = state.objAttr.curHp,
                       .maxHp = state.objAttr.maxHp,
                       .weapType = state.objAttr.weaType,
                       .state = state.objAttr.curState.value,
                       .mapObjId = state.id,
                       .campId = state.campId,
                       .gangId = state.gangId,
                       .pos = state.curpos,
                       .money = cost[GT_MONEY],
                       .ress = {{GT_STEEL, cost[GT_STEEL]}}};
    for (const auto& [process, progress] : state.objAttr.curState.processes)
        if (unit.work)
            info.currState = {.type = process,
                              .tatalTime = progress->totalTime * int64_t{1000},
                              .restTime = Now() + static_cast<int64_t>(unit.work->left * 1000)};
    return info;
}

static Shared<CreateUnitInfo> Offer(int32_t weapon, const std::vector<const Battlefield::Unit*>& standing)
{
    const auto count =
        std::ranges::count(standing, weapon, [](const auto* unit) { return unit->state.objAttr.weaType; });
    constexpr int32_t Most = 2;
    Purse::Goods price = PriceOfNew(weapon);
    return Share(CreateUnitInfo{.type = weapon,
                                .state = {count < Most ? ToBuildState::can : ToBuildState::cannot},
                                .money = price[GT_MONEY],
                                .time = BuildingTime,
                                .ress = {{GT_STEEL, price[GT_STEEL]}},
                                .currnum = static_cast<int32_t>(count),
                                .maxnum = Most});
}

static CityBean ResourcesOf(const Battlefield::Unit& city, const Battlefield::Side& side, const Depot& depot)
{
    const CityInfo info = CityOf(city.state, depot);
    return {.id = info.id,
            .type = info.type,
            ._name = info._name,
            .resMap = info.resMap,
            .level = info.level,
            .pos = city.state.curpos,
            .isCapital = info.id == side.city,
            .isInProtection = info.id.owner == side.id && Battlefield::ShieldLeft(side) > 0,
            .transportId = info.id,
            .state = city.state.objAttr.curState.value};
}

static const BattleFeature affairs([](BattleServer& server) {
    server.world.OnLogin([](Role&, LobbyLoginRep::Data& reply) { reply.openFunction = 1; });
    server.On<BuildCityListReq>([&server](const auto&, Player& player, Peer& client) {
        BuildCityListRep::Data reply;
        for (const Battlefield::Unit& unit : player.field.Units()) {
            const int32_t type = TypeOf(server.weapons, unit);
            if (unit.state.id.owner != player.roleId || type < Battlefield::FirstCentre ||
                type >= Battlefield::FirstBuilding)
                continue;
            const auto buildings = BuildingsOf(player.field, server.weapons, unit);
            const auto busy = std::ranges::count_if(buildings, [](const auto* each) { return each->work.has_value(); });
            const CityAreaCenter centre{.id = unit.state.id,
                                        .weapType = unit.state.objAttr.weaType,
                                        ._name = unit.state._name,
                                        .level = unit.state.level,
                                        .pos = unit.state.curpos,
                                        .state = unit.state.objAttr.curState.value,
                                        .isCapital = unit.state.id == player.side.city,
                                        .buildQueue = {.idleNum = std::max(Queues - static_cast<int32_t>(busy), 0)},
                                        .armamentQueue = {.idleNum = 1},
                                        .armyQueue = {.idleNum = 1}};
            // A city has an area of its own; all else belongs to the last one.
            if (type == CityType || reply.citys.empty())
                reply.citys.push_back(Share(CityList{.type = CityList::CityArea}));
            reply.citys.back()->centers.push_back(Share(centre));
        }
        client.Send<BuildCityListRep>(reply);
    });
    server.On<BuildListInfoReq>([&server](const auto& request, Player& player, Peer& client) {
        const auto* centre = player.field.Find(request.id);
        if (!centre) return;
        const auto buildings = BuildingsOf(player.field, server.weapons, *centre);
        BuildListInfoRes::Data reply{.pos = centre->state.curpos,
                                     .ress = CityOf(centre->state, player.battle.Kept<Depots>()[player.roleId]).resMap,
                                     .queueMax = player.role.Kept<Permits>().places,
                                     .queueEndTime = player.role.Kept<Permits>().places > 1 ? -1 : 0,
                                     .money = player.role.purse.Count(GT_MONEY)};
        for (const auto* building : buildings)
            reply.currBuildInfoMap[building->state.id] = Share(Describe(*building));
        for (const int32_t kind : Buildings)
            reply.createUnitInfoList.push_back(Offer(kind, buildings));
        client.Send<BuildListInfoRes>(reply);
    });
    server.On<CityAndResReq>([](const auto&, Player& player, Peer& client) {
        CityAndResRep::Data reply;
        Depots& depots = player.battle.Kept<Depots>();
        for (const auto& city : player.field.CitiesOf(player.side).cities) {
            const auto* unit = player.field.Find(city->id);
            reply.cityList.push_back(Share(ResourcesOf(*unit, player.side, depots[player.roleId])));
            CityOutputInfo2 output{._name = city->_name};
            for (const int32_t goods : {GT_STEEL, GT_RUBBER, GT_OIL, GT_PEOPLE})
                output.resMap[goods] = Share(
                    ResOutputInfo2{{Share(OutputInfo2{city->_name, 60 * goods, city->pos, city->id, city->type, 0})}});
            reply.cityOutputs[city->id] = Share(output);
        }
        for (const auto& unit : player.field.Units())
            if (unit.state.id.owner == player.side.alliance && unit.state.objAttr.weaType == Battlefield::GangCity)
                reply.cityList.push_back(Share(ResourcesOf(unit, player.side, depots[unit.state.id.owner])));
        reply.gangLogList = player.battle.Kept<AllianceLogs>().all[player.side.alliance];
        client.Send<CityAndResRep>(reply);
    });
    server.On<InternalAffairsInfoReq>([](const auto&, Player& player, Peer& client) {
        client.Send<InternalAffairsInfoRep>({.itemMap = {{Permit, player.role.purse.Count(Permit)}}});
    });
    const auto shop = std::make_shared<const TLobbyShop>(server.content.ReadTable<TLobbyShop>("tlobby_shop"));
    server.On<InternalAffairsBuyReq>([shop](const auto& request, Player& player, Peer& client) {
        const LobbyShop* offer = shop->Get(request.goodsId);
        const Purse::Goods cost = request.isNeedBuy && offer ? Purse::Goods{{GT_DIAMOND, offer->originalPrice}}
                                                             : Purse::Goods{{request.goodsId, 1}};
        const bool isPaid = player.role.purse.Pay(cost);
        if (isPaid) player.role.Kept<Permits>().places++;
        client.Send<RequestRes>({.reqType = InternalAffairsBuyReq::PROTOCOL_TYPE, .ret = isPaid ? 0 : LackGem});
        if (isPaid) client.Send<BuySuccessRes>({});
    });
});

}
