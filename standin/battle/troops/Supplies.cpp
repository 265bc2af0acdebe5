/*
 * Moves food, fuel and bullets from a store to the troops near it, and uses up what the troops
 * carry as time passes. The store is a depot or the load of a truck, and OpenStore makes both look
 * alike to FillUp. IsServed decides who may get something, for the lists that the client sees as
 * well as for the orders it sends. Supplies change through marches.Supply, which is given all
 * three kinds at once, so each change starts from a copy of what the unit has.
 */
#include "protocol/messages/ls/supply.h"
#include "standin/battle/BattleServer.h"
#include "standin/battle/Reports.h"
#include "standin/world/Refusals.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <utility>

// Cities, ships and trucks supply the troops around them, as far as there is something in store.

namespace standin {

using namespace qv;
using qvio::Share;
using qvio::Shared;

// Measured from the source, and a troop at exactly this distance is still served.
constexpr float Reach = 500; // of those who carry them

struct SupplySwitches {
    // What holds until the client sends its own choice.
    bool servesAllies = true, dropsForAllies = true;
};

static Shared<ArmySupplyBean> Describe(const Unit& army, const CombatWeaponInfo& weapon)
{
    return Share(ArmySupplyBean{.id = army.state.id,
                                .weaponType = weapon.id,
                                ._name = army.state._name,
                                ._roleName = army.state._pName,
                                .food = army.supplies.food,
                                .maxfood = weapon.maxFood,
                                .bullet = army.supplies.bullets,
                                .maxbullet = weapon.maxBullet,
                                .fuel = army.supplies.fuel,
                                .maxfuel = weapon.maxFuel,
                                .armyLevel = army.state.level});
}

// A ship gives what the capital has for it.
static Depot* DepotOf(const Player& player, const MapObjId& source)
{
    // The capital may have no depot either, so the result can be null and callers have to test it.
    Depot* own = player.field.land.DepotAt(source);
    return own ? own : player.field.land.DepotAt(player.side.city);
}

static bool IsTruck(const Unit& unit)
{
    return unit.state.objAttr.weaType == Weapon::Truck;
}

// A truck gives what it has with it.
static void OpenStore(Player& player, const Unit& source, const std::function<void(Depot*)>& use)
{
    // The function it is given may get null here, but not for a truck.
    if (!IsTruck(source)) return use(DepotOf(player, source.state.id));
    const Unit::Supplies& own = source.supplies;
    // This depot lives as long as the call, so its address must not be kept. Changes to it reach
    // the truck through the last line, which writes back what is left; after mere reading the same
    // numbers go back.
    Depot load{.goods = {{GT_FOOD, own.food}, {GT_FUEL, own.fuel}, {GT_BULLET, own.bullets}}};
    use(&load);
    player.field.marches.Supply(source.state.id, {load.goods[GT_FOOD], load.goods[GT_FUEL], load.goods[GT_BULLET]});
}

// Where there is less than they lack, each gets the same part of that. Tells how many have got something.
static int32_t FillUp(const BattleServer& server, Player& player, const std::vector<const Unit*>& armies, Depot* depot)
{
    // Pointers to members let one loop do the same for all three kinds.
    const struct {
        int32_t goods;
        int32_t Unit::Supplies::*has;
        int32_t CombatWeaponInfo::*most;
    } kinds[] = {{GT_FOOD, &Unit::Supplies::food, &CombatWeaponInfo::maxFood},
                 {GT_FUEL, &Unit::Supplies::fuel, &CombatWeaponInfo::maxFuel},
                 {GT_BULLET, &Unit::Supplies::bullets, &CombatWeaponInfo::maxBullet}};
    if (!depot) return 0;
    std::set<const Unit*> served;
    for (const auto& [goods, has, most] : kinds) {
        const auto lacks = [&](const Unit* army) {
            // Reads the weapon's row without a test, so each army here needs one. Whoever has more
            // than the most lacks 0, not less.
            return std::max(server.weapons.Get(army->state.objAttr.weaType)->*most - army->supplies.*has, 0);
        };
        double all = 0;
        for (const Unit* army : armies)
            all += lacks(army);
        // The 1 avoids a division by zero when nobody lacks anything. With 10 in store and 8, 8
        // and 4 lacking, the share is a half and they get 4, 4 and 2. With enough for all it stays
        // at 1, so nobody gets more than he lacks.
        const double share = std::min(depot->goods[goods] / std::max(all, 1.), 1.);
        for (const Unit* army : armies) {
            // Rounded up, so that a small share still gives something. Three armies that lack 5
            // each ask for 4 each of a store of 10, which is 12 together, so what Take returns
            // counts and not what was asked.
            const int32_t got = depot->Take(goods, static_cast<int32_t>(std::ceil(lacks(army) * share)));
            if (got == 0) continue;
            // Copied again for each kind, so that the other two go back as they are now.
            Unit::Supplies now = army->supplies;
            now.*has += got;
            player.field.marches.Supply(army->state.id, now);
            // A set, because an army that gets all three kinds is still one army.
            served.insert(army);
        }
    }
    return static_cast<int32_t>(served.size());
}

// As fast as its window says. Whoever is in a camp or aboard lives on what is there.
static void UseUp(const BattleServer& server, Player& player)
{
    // Each window begins where the last one ended, so no time is counted twice or left out. It
    // moves on for troops in a camp or aboard too, and they don't pay for that time once they
    // leave.
    const int64_t now = Now(), before = std::exchange(player.staff.suppliedUntil, now);
    const auto use = [&](int32_t& left, int32_t most, float factor, int64_t lasts) {
        // Less than a whole one counts with the next.
        const auto usedAt = [most, lasts](int64_t time) { return most * time / lasts; };
        // The factor says whether the weapon uses this kind at all; its size plays no part.
        if (factor > 0) left = std::max(left - static_cast<int32_t>(usedAt(now) - usedAt(before)), 0);
    };
    for (const Unit& troop : player.field.Units()) {
        if (troop.state.id.owner != player.roleId || !IsTroop(troop.state) || troop.house) continue;
        const CombatWeaponInfo& weapon = *server.weapons.Get(troop.state.objAttr.weaType);
        // An endurance of 1.5 makes the same supplies last half as long again.
        const int64_t lasts = std::llround(SuppliesLast * Hour * player.field.StrengthOf(troop).endurance);
        Unit::Supplies left = troop.supplies;
        use(left.food, weapon.maxFood, weapon.foodFactor, lasts);
        use(left.fuel, weapon.maxFuel, weapon.fuelFactor, lasts);
        use(left.bullets, weapon.maxBullet, weapon.bulletFactor, lasts);
        player.field.marches.Supply(troop.state.id, left);
    }
}

// No foes, and nobody who is in a camp or aboard.
static bool IsServed(const Player& player, const Unit& army, const Unit& source)
{
    // A truck must not fill itself from its own load: OpenStore writes back the rest of the load
    // at the end and would undo what the truck had got.
    const bool isItself = IsTruck(source) && army.state.id == source.state.id;
    return IsTroop(army.state) && !army.house && !isItself &&
           Distance(army.state.curpos, source.state.curpos) <= Reach &&
           !player.field.diplomacy.AreFoes(player.roleId, army.state.id.owner);
}

static const BattleFeature supplies([](BattleServer& server) {
    server.EachMinute([&server](Player& player) { UseUp(server, player); });
    server.On<SupplyListReq>([&server](const auto& request, Player& player, Peer& client) {
        const auto* source = player.field.Find(request.id);
        if (!source) return Refuse<SupplyListReq>(client, IsLost);
        // A copy, since the load of a truck is gone once OpenStore returns. Without a depot it
        // stays empty and the list shows zeros.
        Purse::Goods goods;
        OpenStore(player, *source, [&](const Depot* depot) {
            if (depot) goods = depot->goods;
        });
        const auto& switches = player.Kept<SupplySwitches>();
        GangSupplyListRes::Data list{.id = request.id,
                                     .food = goods[GT_FOOD],
                                     .bullet = goods[GT_BULLET],
                                     .fuel = goods[GT_FUEL],
                                     .aliesAutoSwitch = switches.servesAllies,
                                     .airDropSwitch = switches.dropsForAllies};
        for (const auto& unit : player.field.Units())
            if (IsServed(player, unit, *source))
                (unit.state.id.owner == player.roleId ? list.myList : list.alliesList)
                    .push_back(Describe(unit, *server.weapons.Get(unit.state.objAttr.weaType)));
        // The id of the source decides which of the two messages is sent. The one for a gang also
        // carries the switch for drops.
        if (request.id.isGang()) return client.Send<GangSupplyListRes>(list);
        client.Send<SupplyListRes>({.id = list.id,
                                    .food = list.food,
                                    .bullet = list.bullet,
                                    .fuel = list.fuel,
                                    .aliesAutoSwitch = list.aliesAutoSwitch,
                                    .myList = list.myList,
                                    .alliesList = list.alliesList});
    });
    server.On<SupplySwitchReq>([](const auto& request, Player& player, Peer& client) {
        player.Kept<SupplySwitches>() = {request.autotoggle, request.airdropToggle};
        client.Send<SupplySwitchRes>(
            {.id = request.id, .autotoggle = request.autotoggle, .airdropToggle = request.airdropToggle});
    });
    server.On<MultiSupplyReq>([&server](const auto& order, Player& player, Peer& client) {
        const auto* source = player.field.Find(order.srcId);
        if (!source) return Refuse<MultiSupplyReq>(client, IsLost);
        std::vector<const Unit*> served;
        // The ids come from the client's earlier list, and armies may have moved or been lost
        // since, so each one is looked up and tested again.
        for (const MapObjId& id : order.armyList)
            if (const auto* army = player.field.Find(id); army && IsServed(player, *army, *source))
                served.push_back(army);
        OpenStore(player, *source, [&](Depot* depot) { FillUp(server, player, served, depot); });
    });
    // The troops around the other city get what they need.
    server.On<StartSpecialSupplyReq>([&server](const auto& order, Player& player, Peer& client) {
        const auto *source = player.field.Find(order.srcId), *target = player.field.Find(order.dstId);
        Depot* depot = DepotOf(player, order.srcId);
        // The depot is needed up front, because its goods are read before FillUp could test it.
        if (!source || !target || !depot) return Refuse<StartSpecialSupplyReq>(client, IsLost);
        // Copied before FillUp takes anything, as the load is worked out from the difference.
        Purse::Goods before = depot->goods, load;
        std::vector<const Unit*> served;
        // The distance counts from the target, while the goods come from the source. Allies are
        // served if the order says so.
        for (const auto& army : player.field.Units())
            if (IsServed(player, army, *target) && (order.aliesToggle || army.state.id.owner == player.roleId))
                served.push_back(&army);
        const int32_t troops = FillUp(server, player, served, depot);
        // Nobody got anything, so nothing has left the depot and there is no drop to tell of.
        if (troops == 0) return Refuse<StartSpecialSupplyReq>(client, NobodyLacksSupplies);
        // Kinds that weren't needed are left out: if food falls from 500 to 380 and the rest
        // stays, the load is 120 of food alone.
        for (const int32_t id : {GT_FOOD, GT_FUEL, GT_BULLET})
            if (const int32_t dropped = before[id] - depot->goods[id]; dropped > 0) load[id] = dropped;
        TellDrop(player, source->state, target->state, load, troops);
    });
});

}
