/*
 * Takes a player's orders to construct and upgrade buildings around his centres, and answers his
 * questions about that work. An order without an army ends in Order, which checks it, takes the
 * price, and then either starts the work through Begin or adds it to the player's list of Waiting.
 * GoOn walks that list from EachSecond and begins or refunds what it can. The number of busy
 * queues is not stored but counted from the units on each question. KeepPlaces must number the
 * waiting works whenever a list is sent from which the client may take one out.
 */
#include "config/GoodType.h"
#include "config/tables/shop.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/build.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/globallist_affairs.h"
#include "protocol/messages/ls/globallist_build.h"
#include "protocol/messages/ls/globallist_city.h"
#include "standin/battle/BattleServer.h"
#include "standin/battle/Prices.h"
#include "standin/battle/Queues.h"
#include "standin/battle/Reports.h"
#include "standin/world/Refusals.h"

#include <algorithm>

// What is built around a centre. It has a few queues for that; what finds them busy waits, where there is a place.

namespace standin {

using namespace qv;
using qvio::Share;
using qvio::Shared;

constexpr int32_t Permit = 2411; // goods: another place for waiting work

// Held by the role but applied to each centre separately: with places at 2, two centres can have
// two works waiting each. The first place needs no purchase.
struct Permits {
    int32_t places = 1;
};

// A work that is paid for but not begun. The centre is kept by its id, not by pointer, because it
// can be gone by the time GoOn looks for it. What was paid is kept as well, so a refund does not
// depend on what the work would cost later.
struct Waiting {
    MapObjId centre;
    WaitQueueBean work;
    Purse::Goods paid;
    // Stays -1 until KeepPlaces numbers the entry, so a work lined up after the last list is not
    // met by an index counted from 0.
    int32_t place = -1; // in the last list that the player has got
};

// One list serves all centres of the player, in the order in which the works were ordered. Whoever
// needs a single centre filters by its id.
static std::vector<Waiting>& WaitingOf(Player& player)
{
    return player.Kept<std::vector<Waiting>>();
}

// --- Centres and their buildings

static bool IsCentre(const Unit& unit)
{
    return BranchOf(unit.state) == Branch::Centre;
}

static const Unit* CentreAt(const Player& player, const Vector2D& place)
{
    // Only a strictly nearer centre replaces the one found, so of two at equal distance the first
    // in Units stays. Null is left when the player has no centre.
    const Unit* nearest = nullptr;
    for (const Unit& unit : player.field.Units()) {
        if (unit.state.id.owner != player.roleId || !IsCentre(unit)) continue;
        if (!nearest || Distance(unit.state.curpos, place) < Distance(nearest->state.curpos, place)) nearest = &unit;
    }
    return nearest;
}

// The city that a building names wins even if another centre is nearer. If it names none, or that
// one is no longer in the field, the nearest centre of the player takes over, so the buildings of
// a lost centre then count against the queues of another.
static const Unit* CentreOf(const Player& player, const Unit& building)
{
    if (IsCentre(building)) return &building;
    const Unit* given = building.city ? player.field.Find(*building.city) : nullptr;
    return given ? given : CentreAt(player, building.state.curpos);
}

// The centre itself comes first.
static std::vector<const Unit*> BuildingsOf(const Player& player, const Unit& centre)
{
    std::vector<const Unit*> buildings{&centre};
    // Centres are compared by address, so the argument must be the field's own unit. A copy of it
    // would get a list with nothing but itself.
    for (const Unit& unit : player.field.Units())
        if (unit.state.id.owner == player.roleId && BranchOf(unit.state) == Branch::Building &&
            CentreOf(player, unit) == &centre)
            buildings.push_back(&unit);
    return buildings;
}

static int32_t BusyQueues(const Player& player, const Unit& centre)
{
    // The centre is among its buildings here, so when it is busy itself it takes up one of its own
    // queues.
    return static_cast<int32_t>(
        std::ranges::count_if(BuildingsOf(player, centre), [](const Unit* building) { return IsBusy(*building); }));
}

// --- The work

using Rules = std::shared_ptr<const TInitGConfig>;

static int32_t FreeQueues(const Player& player, const Unit& centre, const Rules& rules)
{
    // Without a row for this battle there are no queues at all, and every order has to wait. The
    // lower bound matters when more is busy than the centre has queues for, as buildings can come
    // over from a lost centre: 2 queues with 3 busy give 0, not -1.
    const InitGConfig* rule = rules->Get(player.battle.row.id);
    const int32_t all = rule ? rule->BuildQueues(centre.state.objAttr.weaType) : 0;
    return std::max(all - BusyQueues(player, centre), 0);
}

// The window of internal affairs says it.
static void Announce(const Player& player, int32_t type, const std::string& what, const std::string& more = {})
{
    player.Tell<InternalAffairsRequestRes>({.type = type, .pramList = {what, more}});
}

// Takes no goods itself: Order has been paid already, and the price is only handed on with the
// work. An upgrade needs its building still in the field, since the result of Find is used at
// once; both ways that lead here look for it beforehand.
static void Begin(const Player& player, const WaitQueueBean& work, const Purse::Goods& paid, const std::string& name)
{
    if (work.type == MapObjState::Buiding) {
        player.field.works.Construct(player.side, work.weapType, work.pos, paid);
        return Announce(player, InternalAffairsRequestRes::type_1, name);
    }
    // Read before the work starts, so that the message names the level aimed at: a building at
    // level 4 is announced with 5.
    const int32_t level = player.field.Find(work.mapObjId)->state.level;
    player.field.works.WorkOn(player.side, work.mapObjId, MapObjState::Leveluping, paid);
    Announce(player, InternalAffairsRequestRes::type_2, name, std::to_string(level + 1));
}

static int32_t CountWaiting(Player& player, const Unit& centre)
{
    return static_cast<int32_t>(std::ranges::count(WaitingOf(player), centre.state.id, &Waiting::centre));
}

// The map shows such a place as free.
static bool IsForWaiting(Player& player, const Vector2D& place)
{
    // Only constructions count, and only at exactly the same position. An upgrade that waits also
    // carries a position, but that is where its building stands already.
    return std::ranges::any_of(WaitingOf(player), [&](const Waiting& each) {
        return each.work.type == MapObjState::Buiding && each.work.pos == place;
    });
}

// The player may have chosen it before he saw that something has been begun there.
static bool IsBuiltOn(const Player& player, const Vector2D& place)
{
    // Buildings of all owners count here, not only the player's. Anything nearer than 1 to the
    // chosen point takes the place, so slightly different coordinates do not get round it.
    return std::ranges::any_of(player.field.Units(), [&](const Unit& unit) {
        return BranchOf(unit.state) == Branch::Building && Distance(unit.state.curpos, place) < 1;
    });
}

// Begins with it, or lines it up. Gives the reason when neither can be, and 0 else.
static int32_t Order(Player& player, const Unit& centre, const WaitQueueBean& work, const Purse::Goods& price,
                     const BattleServer& server, const Rules& rules)
{
    if (work.type == MapObjState::Buiding && IsBuiltOn(player, work.pos)) return PlaceIsTaken;
    const bool mustWait = FreeQueues(player, centre, rules) == 0;
    // The limit matters only if the work has to wait; with a free queue it starts even when all
    // places are taken. With one place and one work waiting at this centre, the next is refused.
    if (mustWait && CountWaiting(player, centre) >= player.role.Kept<Permits>().places) return QueueIsFull;
    if (IsForWaiting(player, work.pos)) return WaitsAlready;
    // Paying is the last check, so no refusal after it would need a refund. A work that has to
    // wait is paid for now, not when it begins.
    if (const int32_t refusal = Pay(player, price, centre.state.id)) return refusal;
    const std::string name = server.weapons.Get(work.weapType)->_name;
    if (!mustWait) {
        Begin(player, work, price, name);
        return 0;
    }
    WaitingOf(player).push_back({centre.state.id, work, price});
    Announce(player, InternalAffairsRequestRes::type_3, name, centre.state._name);
    return 0;
}

// They have no queue of a centre, but one of their own.
static int32_t SendEngineers(Player& player, const CreateCommonBuildingReq::Data& order)
{
    constexpr float Half = Engineers::FacilityHalf;
    if (order.type != Weapon::Bunker) return NotUsable;
    // The order gives a corner of the site, while the engineers are given its middle. A corner at
    // 10, 20 becomes 10 + Half, 20 + Half.
    const Vector2D place{order.pos.x + Half, order.pos.y + Half};
    if (!player.field.engineers.IsFree(place)) return PlaceIsTaken;
    // Two sites, each 2 * Half wide, can overlap when their middles are closer than that, so works
    // already assigned keep the new one at this distance.
    if (player.field.engineers.WillBuildWithin(player.side, place, 2 * Half)) return WaitsAlready;
    const Purse::Goods price = player.field.UnitLevels().PriceOf(order.type);
    if (const int32_t refusal = PayEngineers(player, order.armyId, price)) return refusal;
    // Assigned only after the payment has gone through. The price goes along as paid, as it does
    // with the works of a centre.
    player.field.engineers.Assign(
        player.side, {.army = order.armyId, .weapon = order.type, .place = place, .paid = price}, order.priority == 1);
    return 0;
}

// What waits for a centre or a building that the player has lost is given up.
static void GoOn(Player& player, const BattleServer& server, const Rules& rules)
{
    std::vector<Waiting>& all = WaitingOf(player);
    for (size_t i = 0; i < all.size();) {
        // Copied, not referred to, because the entry is erased below before its parts are used.
        const auto [centreId, work, paid, place] = all[i];
        const Unit* centre = player.field.Find(centreId);
        const Unit* building = player.field.Find(work.mapObjId);
        // A construction has no building yet, so only its centre can be lost. An upgrade is lost
        // as well when its building is gone or in ruins.
        const bool isLost =
            !centre || (work.type != MapObjState::Buiding && (!building || Has(building->state, MapObjState::RUIN)));
        // What cannot begin yet is passed over and does not hold up the rest: later entries may
        // belong to a centre with a free queue, or to a building that is not busy.
        if (!isLost && (FreeQueues(player, *centre, rules) == 0 || (building && IsBusy(*building)))) {
            ++i;
            continue;
        }
        // The index stays as it is, since the next entry moves into the gap. With entries A, B and
        // C, erasing A at 0 leaves B to be looked at next, again at 0.
        all.erase(all.begin() + static_cast<std::ptrdiff_t>(i));
        // A lost work gives back exactly what was paid. The queues are counted anew for the next
        // entry, so this pass does not rely on a number taken before the work began.
        isLost ? Give(player, paid, centreId) : Begin(player, work, paid, server.weapons.Get(work.weapType)->_name);
    }
}

// --- What is told of it

static CurrBuildInfo Describe(const Levels& levels, const Unit& unit)
{
    const EnterAttr& state = unit.state;
    // The price shown is that of the next level: a building at level 3 is listed with the cost of
    // level 4.
    Purse::Goods cost = levels.PriceOf(state.objAttr.weaType, state.level + 1);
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
                       .ress = WithoutMoney(cost)};
    // Both times are multiplied by 1000, but restTime is a point in time, not a span: with 2.5
    // left, it is Now() plus 2500. A unit without work keeps the default currState; of several
    // processes the last one stays.
    for (const auto& [process, progress] : state.objAttr.curState.processes)
        if (unit.work)
            info.currState = {.type = process,
                              .tatalTime = progress->totalTime * int64_t{1000},
                              .restTime = Now() + static_cast<int64_t>(unit.work->left * 1000)};
    return info;
}

static std::vector<Shared<WaitQueueBean>> WaitingAt(Player& player, const MapObjId& centre)
{
    std::vector<Shared<WaitQueueBean>> list;
    for (const Waiting& each : WaitingOf(player))
        if (each.centre == centre) list.push_back(Share(each.work));
    return list;
}

static Shared<CreateUnitInfo> Offer(const Levels& levels, int32_t weapon, const BuildListInfoRes::Data& list)
{
    // Constructions that wait count along with what stands, so the offer closes in time. Waiting
    // upgrades are left out, because their buildings are in currBuildInfoMap already and would
    // count twice.
    const auto count =
        std::ranges::count_if(list.currBuildInfoMap, [=](auto& each) { return each.second->weapType == weapon; }) +
        std::ranges::count_if(
            list.waitQueue, [=](auto& each) { return each->type == MapObjState::Buiding && each->weapType == weapon; });
    Purse::Goods price = levels.PriceOf(weapon);
    return Share(CreateUnitInfo{.type = weapon,
                                .state = {count < MostOfAKind ? ToBuildState::can : ToBuildState::cannot},
                                .money = price[GT_MONEY],
                                .time = Works::BuildingTime,
                                .ress = WithoutMoney(price),
                                .currnum = static_cast<int32_t>(count),
                                .maxnum = MostOfAKind});
}

static BuildListInfoRes::Data ListOf(Player& player, const Unit& centre)
{
    const int32_t places = player.role.Kept<Permits>().places;
    const Levels& levels = player.field.UnitLevels();
    // The waiting works are filled in here and the buildings just below. Offer reads both from
    // this list, so the offers have to be added last.
    BuildListInfoRes::Data list{.pos = centre.state.curpos,
                                .ress = CityOf(centre.state, StockOf(player)).resMap,
                                .waitQueue = WaitingAt(player, centre.state.id),
                                .queueMax = places,
                                .queueEndTime = places > 1 ? -1 : 0,
                                .money = player.staff.money};
    for (const Unit* building : BuildingsOf(player, centre))
        list.currBuildInfoMap[building->state.id] = Share(Describe(levels, *building));
    for (const int32_t kind : Buildings)
        list.createUnitInfoList.push_back(Offer(levels, kind, list));
    return list;
}

// Of the buildings of one kind around a centre, those that have nothing to do.
static QueueState IdleAt(Player& player, const Unit& centre, int32_t kind, size_t (*count)(Player&, const MapObjId&))
{
    // Two camps of which one is forming an army give state 0 and idleNum 1. If both are forming,
    // state is still 0 and idleNum is 0; state stays 1 only if no finished, unruined building of
    // the kind is there.
    QueueState queue{.state = 1}; // not shown, as long as there are none
    for (const Unit* building : BuildingsOf(player, centre)) {
        const EnterAttr& state = building->state;
        if (state.objAttr.weaType != kind || Has(state, MapObjState::RUIN) || Has(state, MapObjState::Buiding))
            continue;
        queue.state = 0;
        queue.idleNum += count(player, state.id) == 0;
    }
    return queue;
}

// A city has an area, with all centres that belong to it.
static BuildCityListRep::Data AreasOf(Player& player, const Rules& rules)
{
    qvio::Map<MapObjId, CityList> areas;
    for (const Unit& unit : player.field.Units()) {
        if (unit.state.id.owner != player.roleId || !IsCentre(unit)) continue;
        // The area comes into being with its first centre, so a city in which the player has none
        // does not appear in the answer.
        areas[player.field.land.CityOf(unit)].centers.push_back(
            Share(CityAreaCenter{.id = unit.state.id,
                                 .weapType = unit.state.objAttr.weaType,
                                 ._name = unit.state._name,
                                 .level = unit.state.level,
                                 .pos = unit.state.curpos,
                                 .state = unit.state.objAttr.curState.value,
                                 .isCapital = unit.state.id == player.side.city,
                                 .buildQueue = {.idleNum = FreeQueues(player, unit, rules)},
                                 .armamentQueue = IdleAt(player, unit, WeaponFactory, CountProduction),
                                 .armyQueue = IdleAt(player, unit, Weapon::Camp, CountForming)}));
    }
    BuildCityListRep::Data list;
    for (auto& [city, area] : areas) {
        area.type = CityList::CityArea;
        list.citys.push_back(Share(area));
    }
    return list;
}

// By these the player names what he takes out.
static void KeepPlaces(Player& player, const MapObjId& centre)
{
    // Counts in the order of the shared list, the same order in which WaitingAt gives the works
    // out, so a number equals the index in the list sent. The entries of other centres keep
    // theirs.
    int32_t place = 0;
    for (Waiting& each : WaitingOf(player))
        if (each.centre == centre) each.place = place++;
}

// A camp shows that it has nothing to do, and a centre what is busy there.
static BuildingStateShown SignsOf(Player& player, const BuildingStateShown& asked)
{
    constexpr int32_t CampArmyType = 403;
    BuildingStateShown signs{.id = asked.id, .armyType = asked.armyType};
    const Unit* building = player.field.Find(asked.id);
    // For a building that is gone, the answer repeats only the id and the army type asked for, and
    // the rest keeps its defaults.
    if (!building) return signs;
    signs.shown = asked.armyType == CampArmyType && building->state.objAttr.curState.processes.empty() &&
                  CountForming(player, asked.id) == 0;
    if (!IsCentre(*building) || asked.id.owner != player.roleId) return signs;
    signs.queueNum = BusyQueues(player, *building);
    // This is the number of places for waiting, not of works that wait; those follow as ids.
    // queueNum, on the other hand, counts the busy queues.
    signs.waitQueueNum = player.role.Kept<Permits>().places;
    InstanceIds waiting;
    for (const auto& work : WaitingAt(player, asked.id))
        waiting.id.push_back(work->mapObjId.instance);
    if (!waiting.id.empty()) signs.waitQueueIds[player.roleId] = Share(waiting);
    return signs;
}

static const BattleFeature queues([](BattleServer& server) {
    // Each handler holds its own share of the table, which keeps it alive after this function has
    // returned. The server is held by reference and has to outlive the handlers.
    const Rules rules = std::make_shared<const TInitGConfig>(server.content.ReadTable<TInitGConfig>("tinit_g_config"));
    server.EachSecond([&server, rules](Player& player) { GoOn(player, server, rules); });
    server.On<BuildCityListReq>(
        [rules](const auto&, Player& player, Peer& client) { client.Send<BuildCityListRep>(AreasOf(player, rules)); });
    server.On<BuildListInfoReq>([](const auto& request, Player& player, Peer& client) {
        const Unit* centre = player.field.Find(request.id);
        if (!centre) return Refuse<BuildListInfoReq>(client, NotUsable);
        // Numbered just before the list goes out, so that a later BuildDelQueueReq means the
        // entries which the player sees.
        KeepPlaces(player, request.id);
        client.Send<BuildListInfoRes>(ListOf(player, *centre));
    });
    server.On<BuildBuildingListReq>([](const auto& request, Player& player, Peer& client) {
        const Unit* centre = player.field.Find(request.id);
        if (!centre) return Refuse<BuildBuildingListReq>(client, NotUsable);
        const Purse::Goods stock = StockOf(player);
        // Only the offers are taken from ListOf. The waiting works are not sent, so their numbers
        // stay those of the last list that the player got.
        client.Send<BuildingListRes>({.money = player.staff.money,
                                      .people = stock.at(GT_PEOPLE),
                                      .ress = WithoutMoney(stock),
                                      .createUnitInfoList = ListOf(player, *centre).createUnitInfoList});
    });
    server.On<LogicBuildingStateShownReq>([](const auto& request, Player& player, Peer& client) {
        LogicBuildingStateShownRep::Data reply;
        for (const auto& building : request.buildings)
            reply.buildings.push_back(Share(SignsOf(player, *building)));
        client.Send<LogicBuildingStateShownRep>(reply);
    });
    server.On<CreateCommonBuildingReq>([&server, rules](const auto& order, Player& player, Peer& client) {
        const Unit* centre = std::ranges::count(Buildings, order.type) ? CentreAt(player, order.pos) : nullptr;
        // An army in the order sends it to the engineers, whatever the kind of building;
        // SendEngineers then checks the kind itself. Without an army, the kind must be one of
        // Buildings and the player must have a centre.
        const int32_t refusal =
            order.armyId != MapObjId() ? SendEngineers(player, order)
            : centre ? Order(player, *centre, {.type = MapObjState::Buiding, .weapType = order.type, .pos = order.pos},
                             player.field.UnitLevels().PriceOf(order.type), server, rules)
                     : NotUsable;
        if (refusal != 0) Refuse<CreateCommonBuildingReq>(client, refusal);
    });
    server.On<UpgradeBuildingReq>([&server, rules](const auto& order, Player& player, Peer& client) {
        // Order would not notice this, since it looks only for constructions that wait. Without
        // the check the same upgrade could be lined up and paid for twice.
        const bool waits = std::ranges::any_of(
            WaitingOf(player), [&](const Waiting& each) { return each.work.mapObjId == order.targetId; });
        if (waits) return Refuse<UpgradeBuildingReq>(client, WaitsAlready);
        // Has to come before the lines below, which use the building without asking whether it was
        // found.
        if (!player.field.works.CanWorkOn(player.side, order.targetId, MapObjState::Leveluping))
            return Refuse<UpgradeBuildingReq>(client, NotUsable);
        const Unit* building = player.field.Find(order.targetId);
        const WaitQueueBean work{.type = MapObjState::Leveluping,
                                 .weapType = building->state.objAttr.weaType,
                                 .pos = building->state.curpos,
                                 .mapObjId = order.targetId};
        // A building can outlive the player's last centre.
        const Unit* centre = CentreOf(player, *building);
        const Purse::Goods price = player.field.UnitLevels().PriceOf(work.weapType, building->state.level + 1);
        const int32_t refusal = centre ? Order(player, *centre, work, price, server, rules) : NotUsable;
        if (refusal != 0) Refuse<UpgradeBuildingReq>(client, refusal);
    });
    server.On<BuildDelQueueReq>([](const auto& request, Player& player, Peer& client) {
        std::vector<Waiting>& all = WaitingOf(player);
        // Looks for the number from the list sent, not for the present position. If 0, 1 and 2
        // were shown and 0 has begun since, index 1 still finds the work that the player meant.
        const auto chosen = std::ranges::find_if(all, [&](const Waiting& each) {
            return each.centre == request.centerBuildingId && each.place == request.index;
        });
        if (chosen != all.end()) { // else it has begun meanwhile
            // Refunded before erasing, as the iterator is no longer valid afterwards.
            Give(player, chosen->paid, chosen->centre);
            all.erase(chosen);
        }
        // Closes the gap before the answer: if 1 was taken out of 0, 1 and 2, the last work
        // becomes 1, as it is in the new list.
        KeepPlaces(player, request.centerBuildingId);
        client.Send<BuildDelQueueRep>({.waitQueue = WaitingAt(player, request.centerBuildingId)});
    });
    server.On<InternalAffairsInfoReq>([](const auto&, Player& player, Peer& client) {
        client.Send<InternalAffairsInfoRep>({.itemMap = {{Permit, player.role.purse.Count(Permit)}}});
    });
    const auto shop = std::make_shared<const TLobbyShop>(server.content.ReadTable<TLobbyShop>("tlobby_shop"));
    server.On<InternalAffairsBuyReq>([shop](const auto& request, Player& player, Peer& client) {
        // Diamonds are taken only if the player asks to buy and the shop has the offer. In all
        // other cases the cost is one Permit from what he owns.
        const LobbyShop* offer = shop->Get(Permit);
        const Purse::Goods cost =
            request.isNeedBuy && offer ? Purse::Goods{{GT_DIAMOND, offer->originalPrice}} : Purse::Goods{{Permit, 1}};
        const int32_t refusal = Pay(player, cost);
        Answer<InternalAffairsBuyReq>(client, refusal);
        if (refusal != 0) return;
        // Reached only after the payment. The place is added to the role, so it counts at each of
        // the player's centres at once.
        player.role.Kept<Permits>().places++;
        client.Send<BuySuccessRes>({});
    });
});

}
