/*
 * Runs a queue of orders for each factory of a player and hands over the goods when their time has
 * come. An order is checked, paid and put at the end; only the first entry is being made, and its
 * start is the one time that is stored. Deliver compares that start with the clock, once a second
 * and before a list is sent, so the queue catches up however late it is called. Clients name
 * entries by their place in the last list they got, and the count of entries delivered since then
 * translates that into the present place.
 */
#include "config/GoodType.h"
#include "protocol/messages/ls/army_production.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/view_supply.h"
#include "standin/battle/BattleServer.h"
#include "standin/battle/Prices.h"
#include "standin/battle/Queues.h"
#include "standin/goods/Wardrobe.h"
#include "standin/world/Refusals.h"

#include <algorithm>
#include <deque>

// Weapons and supplies that factories make, one after the other.

namespace standin {

using namespace qv;
using qvio::Share;
using qvio::Shared;

// Cost, time and result belong to one order, not to one piece: an order of food costs 50 money,
// takes 8 seconds and brings 100. Zero in needs means that the ware itself asks for nothing,
// though NeedsOf may still add a condition.
struct Ware {
    int32_t goods;
    int32_t money, steel;
    int32_t seconds;
    int32_t atOnce = 1;
    int32_t needs = 0; // of UnLockType's

    Purse::Goods Cost() const { return {{GT_MONEY, money}, {GT_STEEL, steel}}; }
};
constexpr Ware Weapons[] = {{1001, 60, 12, 10},
                            {1003, 150, 30, 20},
                            {1004, 200, 40, 25, 1, UnLockType::armamentLock},
                            {1002, 90, 18, 12, 1, UnLockType::science},
                            {1005, 70, 14, 10},
                            {1006, 120, 24, 15},
                            {1101, 400, 80, 30},
                            {1102, 600, 120, 40, 1, UnLockType::build},
                            {1103, 500, 100, 35},
                            {1201, 800, 160, 50},
                            {1202, 700, 140, 45}};
constexpr Ware Supplies[] = {{GT_FOOD, 50, 0, 8, 100}, {GT_FUEL, 80, 0, 10, 100}, {GT_BULLET, 70, 0, 10, 100}};
// An eleventh order is refused. Entries that are due but not handed over yet still take up room.
constexpr size_t Longest = 10;

// The start means something only while the queue isn't empty; the first order into an empty queue
// sets it anew.
struct Factory {
    std::deque<int32_t> queue{}; // goods
    int64_t began = 0;           // the first, in milliseconds since 1970 (UTC)
    size_t made = 0;             // since the player has got the list
};
struct Factories {
    qvio::Map<MapObjId, Factory> all;
    std::set<int32_t> unlocked; // goods
};

// Returns a pointer into the constant tables, which stays valid, or null for goods that no factory
// makes.
static const Ware* Find(int32_t goods)
{
    const auto* weapon = std::ranges::find(Weapons, goods, &Ware::goods);
    if (weapon != std::end(Weapons)) return weapon;
    const auto* supply = std::ranges::find(Supplies, goods, &Ware::goods);
    return supply != std::end(Supplies) ? supply : nullptr;
}

// Needs goods that Find knows. That holds for queued entries, since the handler of ManufactureReq
// turns down others before they get in.
static int64_t TimeFor(int32_t goods)
{
    return Find(goods)->seconds * int64_t{1000};
}

static void HandOver(Player& player, const MapObjId& factory, int32_t goods)
{
    // The deed counts pieces, not orders, so one order of food counts as 100.
    const int32_t count = Find(goods)->atOnce;
    Give(player, {{goods, count}}, factory);
    Count(player, DeedKind::MakeArmament, goods, count);
}

// Hands over the first so many, and what is due.
static void Deliver(Player& player, const MapObjId& id, size_t finished = 0)
{
    Factory& factory = player.Kept<Factories>().all[id];
    while (!factory.queue.empty()) {
        const int32_t goods = factory.queue.front();
        // An entry that is due also uses up one of those to be finished early. A request that
        // arrives just after the time has run out thus doesn't take the next entry as well.
        const bool isDue = factory.began + TimeFor(goods) <= Now();
        if (!isDue && finished == 0) return;
        HandOver(player, id, goods);
        factory.queue.pop_front();
        factory.made++;
        // The next entry starts when this one was due, not when somebody looked. Two orders of 10
        // seconds begun at 0 are both handed over at 25, the second as due at 20. An entry
        // finished early lets the next one start now.
        factory.began = isDue ? factory.began + TimeFor(goods) : Now();
        if (finished > 0) finished--;
    }
}

void FinishProduction(Player& player, const MapObjId& id, int32_t index)
{
    // The first entry goes through Deliver, because the clock has to start again for the one
    // behind it. Taking out a later entry leaves the clock of the first alone.
    if (index == 0) return Deliver(player, id, 1);
    Factory& factory = player.Kept<Factories>().all[id];
    if (index >= std::ssize(factory.queue)) return; // it was ready meanwhile
    const int32_t goods = factory.queue[static_cast<size_t>(index)];
    factory.queue.erase(factory.queue.begin() + index);
    HandOver(player, id, goods);
}

// Doesn't deliver first, so entries that came due since the last second may still be counted.
size_t CountProduction(Player& player, const MapObjId& id)
{
    return player.Kept<Factories>().all[id].queue.size();
}

size_t CountMade(Player& player, const MapObjId& id)
{
    // Brings the queue up to date before reading the count, which is how far the entries have
    // moved up since the client's list.
    Deliver(player, id);
    return player.Kept<Factories>().all[id].made;
}

struct Times {
    int64_t total = 0, left = 0, all = 0; // of the first, and of the whole queue
};
static Times TimesOf(const Factory& factory)
{
    if (factory.queue.empty()) return {};
    Times times{.total = TimeFor(factory.queue.front())};
    times.left = std::max<int64_t>(0, factory.began + times.total - Now());
    // Takes off the whole time of the first, since the loop adds it again. With 10 and 20 seconds
    // queued and 4 gone, 6 - 10 + 30 leaves 26 seconds.
    times.all = times.left - times.total;
    for (const int32_t goods : factory.queue)
        times.all += TimeFor(goods);
    return times;
}

constexpr int32_t NeededLevel = 2;

// Before anything else, the unit has to be unlocked in the lobby. Supplies, which need no steel, are for everybody.
static int32_t NeedsOf(const Ware& ware, Player& player)
{
    // The lobby's lock goes before the ware's own condition, so even a weapon with needs of 0 may
    // ask for research.
    const bool isLocked = ware.steel > 0 && player.role.Kept<Wardrobe>().IsLocked(ware.goods);
    return isLocked ? int32_t{UnLockType::science} : ware.needs;
}

// Research is the unit's next level in the lobby; a weapon factory is to be upgraded; the rest is unlocked for good.
static bool IsUnlocked(const Ware& ware, Player& player)
{
    const int32_t needs = NeedsOf(ware, player);
    if (needs == 0) return true;
    if (needs == UnLockType::science) {
        const auto& units = player.role.Kept<Wardrobe>().units;
        // A unit that the wardrobe doesn't list counts as not researched.
        const auto unit = units.find(ware.goods);
        return unit != units.end() && unit->second.level >= NeededLevel;
    }
    if (needs == UnLockType::build)
        return std::ranges::any_of(player.field.Units(), [&](const Unit& unit) {
            return unit.state.id.owner == player.roleId && unit.state.objAttr.weaType == WeaponFactory &&
                   unit.state.level >= NeededLevel;
        });
    return player.Kept<Factories>().unlocked.contains(ware.goods);
}

static Shared<CreateUnitInfo> Offer(const Ware& ware, Player& player)
{
    CreateUnitInfo offer{.type = ware.goods,
                         .goodsId = ware.goods,
                         .state = {ToBuildState::can},
                         .money = ware.money,
                         .time = static_cast<float>(ware.seconds),
                         .ress = {{GT_STEEL, ware.steel}}};
    // The condition is listed even when it is met, with its state telling which. The offer's own
    // state doesn't depend on it.
    if (const int32_t needs = NeedsOf(ware, player); needs != 0)
        offer.conditions.push_back(Share(UnLockCondition{
            .type = {needs}, .id = WeaponFactory, .level = NeededLevel, .state = IsUnlocked(ware, player)}));
    return Share(offer);
}

static void TellWeapons(const MapObjId& id, Player& player, Peer& client)
{
    Factory& factory = player.Kept<Factories>().all[id];
    // Delivering comes first, so that the stock, the times and the list all show what is left.
    // From here on the client counts places in this new list, hence made starts at zero again.
    Deliver(player, id);
    factory.made = 0;
    Purse::Goods stock = StockOf(player);
    const Times times = TimesOf(factory);
    ManufactureInfoRes::Data reply{.factoryId = id,
                                   .queueinfo = {.factoryId = id,
                                                 .disconnect = 1,
                                                 .totalTime = times.all,
                                                 .curTime = times.left,
                                                 .curTotalTime = times.total,
                                                 .buildList = {factory.queue.begin(), factory.queue.end()},
                                                 .maxQueueCount = Longest},
                                   .money = player.staff.money,
                                   .ress = {{GT_STEEL, stock[GT_STEEL]}}};
    // The number decides the list: 1006 goes to amyList, 1102 to airList and 1201 to navyList.
    for (const Ware& ware : Weapons) {
        reply.ress[ware.goods] = stock[ware.goods];
        (ware.goods < 1100   ? reply.amyList
         : ware.goods < 1200 ? reply.airList
                             : reply.navyList)
            .push_back(Offer(ware, player));
    }
    client.Send<ManufactureInfoRes>(reply);
}

static void TellSupplies(const MapObjId& id, Player& player, Peer& client)
{
    Factory& factory = player.Kept<Factories>().all[id];
    Deliver(player, id);
    factory.made = 0;
    Purse::Goods stock = StockOf(player);
    const Times times = TimesOf(factory);
    // Rounds up, so 6001 milliseconds become 7 seconds and 0 is shown only when no time is left.
    // The reply for weapons carries milliseconds instead.
    const auto seconds = [](int64_t time) { return static_cast<int32_t>((time + 999) / 1000); };
    SupplyProductListRes::Data reply{.id = id,
                                     .money = player.staff.money,
                                     .food = stock[GT_FOOD],
                                     .bullet = stock[GT_BULLET],
                                     .fuel = stock[GT_FUEL],
                                     .queueinfo = {.factoryId = id,
                                                   .totalTime = seconds(times.all),
                                                   .curTime = seconds(times.left),
                                                   .curTotalTime = seconds(times.total),
                                                   .buildList = {factory.queue.begin(), factory.queue.end()}}};
    for (const Ware& ware : Supplies)
        reply.itemList.push_back(Share(SupplyProductItem{ware.goods, ware.seconds, ware.money, ware.atOnce}));
    client.Send<SupplyProductListRes>(reply);
}

static void SettleFactories(Player& player)
{
    // Deliver looks up ids that are already in the map, so it adds no entry while this loop runs.
    for (const auto& [id, factory] : player.Kept<Factories>().all)
        Deliver(player, id);
}

static const BattleFeature factories([](BattleServer& server) {
    server.EachSecond(SettleFactories);
    server.On<ManufactureInfoReq>(
        [](const auto& request, Player& player, Peer& client) { TellWeapons(request.factoryId, player, client); });
    server.On<SupplyProductListReq>(
        [](const auto& request, Player& player, Peer& client) { TellSupplies(request.id, player, client); });
    server.On<ManufactureReq>([](const auto& order, Player& player, Peer& client) {
        Factory& factory = player.Kept<Factories>().all[order.factoryId];
        const Ware* ware = Find(order.type);
        const auto* place = player.field.Find(order.factoryId);
        if (!ware || !place || place->state.id.owner != player.roleId || !IsUnlocked(*ware, player))
            return Refuse<ManufactureReq>(client, NotUsable);
        // A full queue is found out before Pay is called, so that a refused order costs nothing.
        const int32_t refusal =
            factory.queue.size() >= Longest ? QueueIsFull : Pay(player, ware->Cost(), order.factoryId);
        if (refusal != 0) return Refuse<ManufactureReq>(client, refusal);
        // Only an empty queue gets a new start. Otherwise each further order would set back the
        // entry being made.
        if (factory.queue.empty()) factory.began = Now();
        factory.queue.push_back(order.type);
        Answer<ManufactureReq>(client);
    });
    server.On<CancelQueueReq>([](const auto& order, Player& player, Peer& client) {
        Factory& factory = player.Kept<Factories>().all[order.factoryId];
        // If one entry was delivered since the list was sent, place 2 is now place 1. Place 0
        // would be -1, which wraps round to a huge unsigned number and fails the comparison with
        // the size.
        const size_t index = static_cast<size_t>(order.index) - factory.made; // beyond all when it was ready meanwhile
        // The goods have to match as well, so that a place that has shifted doesn't cancel
        // something else. The client gets the same answer either way.
        if (index < factory.queue.size() && factory.queue[index] == order.type) {
            factory.queue.erase(factory.queue.begin() + static_cast<std::ptrdiff_t>(index));
            // The whole price comes back, even for the first entry when part of its time has
            // passed.
            Give(player, Find(order.type)->Cost(), order.factoryId);
            // The next entry must not inherit the time spent on the cancelled one.
            if (index == 0) factory.began = Now();
        }
        Answer<CancelQueueReq>(client);
    });
    server.On<UnlockWeaponReq>([](const auto& request, Player& player, Peer& client) {
        player.Kept<Factories>().unlocked.insert(request.weaponId);
        client.Send<UnlockWeaponRes>({.factoryId = request.factoryId, .weaponId = request.weaponId});
    });
});

}
