#include "config/tables/building.h"
#include "protocol/messages/client/attack.h"
#include "protocol/messages/client/change.h"
#include "protocol/messages/client/move.h"
#include "protocol/messages/client/order.h"
#include "protocol/messages/client/query.h"
#include "protocol/messages/client/view.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/army_order.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/facilities.h"
#include "protocol/messages/ls/quick.h"
#include "standin/battle/BattleServer.h"
#include "standin/battle/Prices.h"
#include "standin/world/Refusals.h"

#include <algorithm>

// What takes its time: digging in, bombardments, captures, and all that is done to buildings.

namespace standin {

using namespace qv;
using qvio::Share;

constexpr float DiggingIn = 3, LookingAround = 6, Capture = 6, Repair = 8, Demolition = 6,
                Rebuilding = 10; // seconds
constexpr float ShellEvery = 3;
constexpr float ShellReach = 30;
constexpr int ShellDamage = 20;
constexpr float ForFree = 60; // seconds: what takes no longer costs nothing

void Battlefield::StartWork(Unit& unit, int32_t state, float seconds, std::function<void(Unit&)> done)
{
    SetState(unit, state);
    MapObjState& current = unit.state.objAttr.curState;
    current.value |= 1 << MapObjState::IDLE;
    current.processes[state] = Share(ProcessState{.totalTime = static_cast<int32_t>(seconds), .timeFactor = 1});
    unit.work = Work{seconds, std::move(done)};
    Tell<NotifyChange>({.mapObj = unit.state});
    TellOfFacility(unit);
}

void Battlefield::GoOnWorking(Unit& unit, float seconds)
{
    unit.work->left -= seconds;
    if (unit.work->left > 0) return;
    const auto done = std::move(unit.work->done);
    EndWork(unit);
    done(unit);
    unit.state.lastUpdateTime = Time();
    Tell<NotifyChange>({.mapObj = unit.state});
}

void Battlefield::EndWork(Unit& unit)
{
    unit.work.reset();
    unit.shelled.reset();
    unit.state.objAttr.curState.processes.clear();
    SetState(unit, MapObjState::IDLE);
    Tell<NotifyChange>({.mapObj = unit.state});
    TellOfFacility(unit);
}

void Battlefield::Behave(Side& side, const MapObjId& id, int32_t behavior, const Vector2D& place)
{
    Unit* army = OwnUnit(side, id);
    if (!army) return;
    const bool isHere = place == Vector2D();
    if (behavior == MapObjState::SpecialBehavior1) {
        Order(side, id, {.eventType = HoldOrder, .despos = isHere ? army->state.curpos : place, .moveType = behavior});
    } else if (behavior == MapObjState::SpecialBehavior2 && !isHere)
        Shell(*army, place);
    else if (behavior == MapObjState::SpecialBehavior2)
        StartWork(*army, MapObjState::Executing2, LookingAround, [](Unit&) {});
    else if (behavior == MapObjState::STATE_FLOATINGUP)
        EndWork(*army);
    else if (behavior == MapObjState::STATE_DIVING || behavior == MapObjState::STATE_SNEAKATTACK)
        StartWork(*army, MapObjState::Executing, DiggingIn,
                  [](Unit& boat) { boat.state.objAttr.curState.value |= 1 << MapObjState::SpecialBehavior1; });
}

void Battlefield::EndBehavior(Side& side, const MapObjId& id)
{
    Unit* unit = OwnUnit(side, id);
    if (!unit) return;
    Has(unit->state, MapObjState::MOVE) ? Stop(side, id) : EndWork(*unit);
}

void Battlefield::Hurry(Side& side, const MapObjId& id)
{
    // They have no other special behaviour.
    constexpr int32_t Trucks = 5, EngineeringCars = 20, TransportPlanes = 102, Warships = 202; // army types
    Unit* unit = OwnUnit(side, id);
    if (!unit || !Has(unit->state, MapObjState::MOVE)) return;
    MapObjAttr& kind = unit->state.objAttr;
    if (kind.orgType != Trucks && kind.orgType != EngineeringCars && kind.orgType != TransportPlanes &&
        kind.orgType != Warships)
        return;
    kind.curState.value |= 1 << MapObjState::SpecialBehavior1;
    unit->state.lastUpdateTime = Time();
    Tell<NotifyChange>({.mapObj = unit->state});
}

// The unit stands where the order has led it.
void Battlefield::Arrive(Unit& unit, const ExecuteListBean& order)
{
    if (order.moveType == MapObjState::SpecialBehavior1 && !In(unit.state.id).empty())
        PutDown(unit, order.despos);
    else if (order.moveType == MapObjState::SpecialBehavior1)
        StartWork(unit, MapObjState::Executing, DiggingIn,
                  [](Unit& army) { army.state.objAttr.curState.value |= 1 << MapObjState::SpecialBehavior1; });
    else if (order.eventType == EnterOrder && Find(order.targetId))
        unit.house = order.targetId;
    else if (const Unit* city = Find(order.targetId);
             order.eventType == CaptureOrder && city && Has(city->state, MapObjState::RUIN))
        StartWork(unit, MapObjState::Occupying, Capture,
                  [this, id = order.targetId](Unit& army) { captured.emplace_back(army.state.id.owner, id); });
    else if (order.eventType == BuildOrder)
        sites.emplace_back(unit.state.id.owner, order);
}

void Battlefield::PutDown(const Unit& carrier, const Vector2D& place)
{
    const Vector2D shore = IsShip(carrier.state) ? ground.MeadowAt(place) : place;
    size_t landed = 0;
    std::vector<MapObjId> troops;
    for (const Unit* each : In(carrier.state.id))
        if (IsOfLand(each->state)) troops.push_back(each->state.id);
    for (const MapObjId& id : troops) {
        SendOut(id);
        Get(id)->state.curpos = PlaceInCompany(shore, landed++);
    }
}

void Battlefield::Rebuild(const MapObjId& id, int32_t weapon)
{
    Unit* centre = Get(id);
    const CombatWeaponInfo* kind = weapons.Get(weapon);
    if (!centre || !kind || centre->work) return;
    StartWork(*centre, MapObjState::RebuildingToCity, Rebuilding, [kind](Unit& built) {
        built.state.objAttr.weaType = kind->id;
        built.state.objAttr.orgType = kind->armyType;
    });
}

void Battlefield::GoTo(Side& side, const MapObjId& id, int32_t order, const MapObjId& target)
{
    if (const Unit* place = Find(target))
        Order(side, id, {.eventType = order, .despos = place->state.curpos, .targetId = target});
}

void Battlefield::WorkOn(Side& side, const MapObjId& id, int32_t state)
{
    Unit* unit = id.owner == side.id ? Get(id) : nullptr;
    if (!unit) return;
    const auto vanish = [this](Unit& gone) { SetState(gone, MapObjState::DEAD); };
    switch (state) {
    case MapObjState::Repairing:
    case MapObjState::Pacifying: // out of its ruins
        return StartWork(*unit, state, Repair,
                         [](Unit& whole) { whole.state.objAttr.curHp = whole.state.objAttr.maxHp; });
    case MapObjState::Leveluping:
        return StartWork(*unit, state, UpgradeTime, [](Unit& better) { better.state.level++; });
    case MapObjState::Destroying:
        return StartWork(*unit, state, Demolition, vanish);
    default:
        vanish(*unit);
        Tell<NotifyChange>({.mapObj = unit->state});
    }
}

void Battlefield::StopWorkOn(Side& side, const MapObjId& id, bool isDone)
{
    Unit* unit = id.owner == side.id ? Get(id) : nullptr;
    if (!unit || !unit->work) return;
    if (isDone) return void(unit->work->left = 0);
    EndWork(*unit);
    if (unit->state.objAttr.curHp > 1 || !LeavesRuins(unit->state)) return;
    SetState(*unit, MapObjState::RUIN);
    Tell<NotifyChange>({.mapObj = unit->state});
}

void Battlefield::Relate(int64_t one, int64_t other, int32_t relation)
{
    relations[std::minmax(one, other)] = relation;
    if (relation == RelationType::Hostile) return;
    for (Unit& unit : units)
        if (unit.shelled || (unit.target && !AreFoes(unit.state.id.owner, unit.target->owner))) Finish(unit);
}

void Battlefield::HandOver()
{
    for (const auto& [by, id] : std::exchange(captured, {})) {
        const Unit* lost = Find(id);
        if (!lost || id.owner == by) continue;
        std::vector<MapObjId> gains{id};
        if (Has(lost->state, MapObjState::RUIN)) {
            if (onCapture) onCapture(by, lost->state);
            for (const Unit& unit : units)
                if (FallsWith(unit, *lost)) gains.push_back(unit.state.id);
        }
        for (const MapObjId& gain : gains)
            ChangeHands(gain, sides.at(by));
        for (const auto& [owner, each] : sides)
            if (owner == by || owner == id.owner) TellOne<SynCityList>(each, CitiesOf(each));
        UpdateOwners();
    }
    for (const auto& [by, site] : std::exchange(sites, {}))
        DoJob(sides.at(by), site.moveType);
}

// Buildings belong to whoever conquers their city.
bool Battlefield::FallsWith(const Unit& unit, const Unit& city) const
{
    const int32_t type = unit.state.objAttr.orgType;
    return unit.state.id.owner == city.state.id.owner && type >= FirstBuilding && type < FirstFacility &&
           CityOf(unit) == city.state.id;
}

void Battlefield::ChangeHands(MapObjId id, Side& to)
{
    Unit won = *Find(id);
    won.state.id = {to.id, to.nextInstance++};
    won.state.campId = to.area;
    won.state._pName = to.name;
    won.state.gangId = to.alliance;
    won.state._gangName = to.allianceName;
    won.state._gangIcon = to.badge;
    MapObjAttr& kind = won.state.objAttr;
    if (Has(won.state, MapObjState::RUIN)) {
        SetState(won, MapObjState::IDLE);
        kind.curHp = kind.maxHp / 2;
    }
    // Alliances have cities of their own kind.
    if (const auto* weapon = weapons.Get(MapObjId::isGang(to.id) ? GangCity : City); weapon && IsCentre(kind.weaType)) {
        kind.weaType = weapon->id;
        kind.orgType = weapon->armyType;
    }
    won.seenBy.clear();
    std::erase_if(units, [&id](const Unit& unit) { return unit.state.id == id; });
    Tell<DelMapObject>({.leaveList = {id}});
    units.push_back(won);
}

SynCityList::Data Battlefield::CitiesOf(const Side& side) const
{
    SynCityList::Data list{.roleId = side.id, .born = side.isBorn || side.area != 0};
    for (const Unit& unit : units)
        if (unit.state.id.owner == side.id && unit.state.objAttr.weaType == City)
            list.cities.push_back(
                Share(CityAttr{unit.state.id, unit.state.objAttr.weaType, unit.state.curpos, unit.state._name}));
    return list;
}

void Battlefield::Shell(Unit& gun, const Vector2D& place)
{
    constexpr int32_t Bombers = 103; // their army type; they fly there
    const MapObjAttr& kind = gun.state.objAttr;
    if (kind.orgType != Bombers && Distance(place, gun.state.curpos) > kind.range) return;
    gun.orders.clear();
    gun.target.reset();
    Halt(gun);
    gun.shelled = place;
    gun.untilBlow = ShellEvery;
    SetState(gun, MapObjState::ATTACK);
    gun.state.objAttr.curState.value |= 1 << MapObjState::SpecialBehavior2;
    Tell<MapStartAoeAttack>({.attackerId = gun.state.id,
                             .targetPos = place,
                             .time = gun.state.lastUpdateTime,
                             .curState = gun.state.objAttr.curState});
}

void Battlefield::GoOnShelling(Unit& gun, float seconds)
{
    gun.untilBlow -= seconds;
    if (gun.untilBlow > 0) return;
    gun.untilBlow += ShellEvery;
    MapAoeAttackResult::Data result{.attackerId = gun.state.id, .attackerInfo = After(gun.state), .time = Time()};
    for (Unit& foe : units) {
        if (!AreFoes(foe.state.id.owner, gun.state.id.owner)) continue;
        if (Distance(foe.state.curpos, *gun.shelled) > ShellReach) continue;
        Hit(foe, ShellDamage);
        result.defenderInfoList[foe.state.id] = Share(After(foe.state));
    }
    Tell<MapAoeAttackResult>(result);
}

static const BattleFeature work([](BattleServer& server) {
    const auto rules = std::make_shared<const TInitGConfig>(server.content.ReadTable<TInitGConfig>("tinit_g_config"));
    server.On<ArmySpecialBehavior>([](const auto& order, Player& player, Peer&) {
        player.field.Behave(player.side, order.srcid, order.behavior, order.targetPos);
    });
    server.On<ArmyCancelSpecialBehavior>(
        [](const auto& order, Player& player, Peer&) { player.field.EndBehavior(player.side, order.srcid); });
    server.On<EnterReq>([](const auto& order, Player& player, Peer&) {
        player.field.GoTo(player.side, order.srcid, Battlefield::EnterOrder, order.dstid);
    });
    server.On<OccupyReq>([](const auto& order, Player& player, Peer& client) {
        player.field.GoTo(player.side, order.srcid, Battlefield::CaptureOrder, order.dstid);
        if (const auto* army = player.field.Find(order.srcid))
            client.Send<MoveToTargetThenActionStateOfOccupy>({.reqType = OccupyReq::PROTOCOL_TYPE,
                                                              .weapType = army->state.objAttr.weaType,
                                                              ._armyName = army->state._name});
    });
    server.On<DissolveObjectReq>([](const auto& order, Player& player, Peer&) {
        for (const MapObjId& army : order.choosedObjectsList)
            player.field.WorkOn(player.side, army, MapObjState::DEAD);
    });
    server.On<StartRepairReq>([rules](const auto& order, Player& player, Peer& client) {
        const auto* rule = rules->Get(player.battle.row.id);
        const auto price = static_cast<int32_t>(rule ? rule->eRepairHp * rule->eRepairCost : 0);
        if (const int32_t refusal = Pay(player, {{GT_MONEY, price}}))
            return client.Send<RequestRes>({.reqType = StartRepairReq::PROTOCOL_TYPE, .ret = refusal});
        if (order.armyId == MapObjId()) return player.field.WorkOn(player.side, order.targetId, MapObjState::Repairing);
        player.field.Assign(player.side,
                            {.army = order.armyId, .type = FacilityWorkType::Repair, .facility = order.targetId},
                            order.priority == 1);
    });
    server.On<DestroyBuildingReq>([](const auto& order, Player& player, Peer&) {
        player.field.WorkOn(player.side, order.targetId, MapObjState::Destroying);
    });
    server.On<DestroyFacilityReq>([](const auto& order, Player& player, Peer&) {
        player.field.WorkOn(player.side, order.buildId, MapObjState::Destroying);
    });
    server.On<StartPacifyReq>(
        [buildings = std::make_shared<const TBuildingCost>(server.content.ReadTable<TBuildingCost>("tbuilding_cost"))](
            const auto& order, Player& player, Peer& client) {
            const auto* ruin = player.field.Find(order.targetId);
            if (!ruin || order.targetId.owner != player.roleId || !Battlefield::Has(ruin->state, MapObjState::RUIN))
                return;
            const BuildingCost* cost =
                buildings->Get({player.battle.row.id, ruin->state.objAttr.weaType, ruin->state.level});
            if (const int32_t refusal = Pay(player, {{GT_MONEY, cost ? cost->rebuildCost : 0}}))
                return client.Send<RequestRes>({.reqType = StartPacifyReq::PROTOCOL_TYPE, .ret = refusal});
            player.field.WorkOn(player.side, order.targetId, MapObjState::Pacifying);
        });
    server.On<CancelProcessReq>([](const auto& order, Player& player, Peer& client) {
        player.field.StopWorkOn(player.side, order.id, false);
        client.Send<CancelProcessRes>({.id = order.id});
    });
    // In crystals.
    const auto quickPrice = [rules](const Player& player, const MapObjId& id) {
        const auto* unit = player.field.Find(id);
        const auto* rule = rules->Get(player.battle.row.id);
        if (!unit || !unit->work || !rule || unit->work->left < ForFree) return 0;
        return rule->QuickBuildPrice(static_cast<int32_t>(unit->work->left));
    };
    server.On<QuickProgressDiamondReq>([quickPrice](const auto& request, Player& player, Peer& client) {
        client.Send<QuickProgressDiamondRes>(
            {.id = request.id, .qucickFunction = request.qucickFunction, .diamond = quickPrice(player, request.id)});
    });
    server.On<QuickProgressReq>([quickPrice](const auto& request, Player& player, Peer& client) {
        const bool isPaid = player.role.purse.Pay({{GT_CRYSTAL, quickPrice(player, request.id)}});
        if (isPaid) player.field.StopWorkOn(player.side, request.id, true);
        client.Send<QuickProgressRes>({.retCode = isPaid ? 0 : static_cast<int32_t>(LackCrystals),
                                       .id = request.id,
                                       .qucickFunction = request.qucickFunction});
    });
});

}
