/*
 * Turns units of the battlefield into the messages that the client's windows show, and changes
 * nothing on the field. Troops lists what one owner has, Summary gives a few lines about one unit,
 * and Details gives everything, with parts that depend on the kind of object. Summary and Details
 * both reckon supplies with HoursLeft, so their windows agree. The weapon handed in has to be the
 * unit's own, since limits and factors come from it while the present values come from the unit.
 */
#include "standin/battle/Reports.h"

#include "config/GoodType.h"

#include <algorithm>
#include <cmath>

namespace standin {

using namespace qv;
using qvio::Share;
using qvio::Shared;

// Sent as the type of the details. A facility goes out as a Troop, see Details.
enum ObjectKind : uint8_t { Troop = 1, Building = 2, City = 3 };
constexpr float Hours = SuppliesLast;
// From this morale on, Details shows a troop as Rested.
constexpr int32_t FullMorale = 100;
constexpr int32_t Rested = 101; // a buff

std::vector<Shared<GroupArmy>> Troops(const Battlefield& field, int64_t owner)
{
    std::vector<Shared<GroupArmy>> troops;
    for (const Unit& unit : field.Units()) {
        const EnterAttr& object = unit.state;
        const MapObjAttr& attributes = object.objAttr;
        // Buildings and cities of the same owner are left out.
        if (object.id.owner != owner || !IsTroop(object)) continue;
        troops.push_back(Share(GroupArmy{.id = object.id,
                                         .weapType = attributes.weaType,
                                         ._name = object._name,
                                         .level = object.level,
                                         .pos = object.curpos,
                                         .state = attributes.curState.value,
                                         .workState = field.engineers.StateOf(object.id),
                                         .curHp = attributes.curHp,
                                         .maxHp = attributes.maxHp}));
    }
    return troops;
}

// How long it lasts.
static float HoursLeft(int32_t now, int32_t most, float endurance)
{
    // With 50 of 100 left and an endurance of 1.5 it's 6 * 1.5 * 50 / 100 = 4.5 hours. Who can
    // carry none of it has a most of 0 and gets 0, which also avoids dividing by it.
    return most > 0 ? Hours * endurance * static_cast<float>(now) / static_cast<float>(most) : 0;
}

// Endurance comes from the caller and stretches the hours of all three supplies alike.
ShortcutInfoRes::Data Summary(const Unit& unit, const CombatWeaponInfo& weapon, float endurance)
{
    const EnterAttr& object = unit.state;
    ShortcutInfoRes::Data summary{
        .targetId = object.id, ._name = object._name, ._roleName = object._pName, ._gangName = object._gangName};
    // Whatever isn't a troop has names only, and no attributes.
    if (!IsTroop(object)) return summary;
    const auto add = [&](int32_t key, int32_t now, int32_t most) {
        summary.attrs.push_back(
            Share(PostBoy{key, PostBoy::CurWithTopLimit, std::to_string(now), std::to_string(most)}));
    };
    // Writes the hours into the entry that add has just put at the end, so add has to come first.
    const auto addSupply = [&](int32_t key, int32_t now, int32_t most) {
        add(key, now, most);
        summary.attrs.back()->_value3 = std::to_string(HoursLeft(now, most, endurance));
    };
    add(ShortcutInfoRes::Moral, object.objAttr.morale, FullMorale);
    addSupply(ShortcutInfoRes::Food, unit.supplies.food, weapon.maxFood);
    addSupply(ShortcutInfoRes::Fuel, unit.supplies.fuel, weapon.maxFuel);
    addSupply(ShortcutInfoRes::Bullet, unit.supplies.bullets, weapon.maxBullet);
    // Kills have no upper limit, so this entry has a single value and another type.
    summary.attrs.push_back(Share(PostBoy{ShortcutInfoRes::killNum, PostBoy::Noraml, std::to_string(unit.kills)}));
    return summary;
}

// The most is what the weapon does at this strength, the present value is that times the vigour. A
// factor of 40 with strength 1.5 and vigour 0.5 gives a most of 60 and 30 now. Fractions are cut
// off.
static PAttackInfo AttackOf(const CombatWeaponInfo& weapon, float strength, float vigour)
{
    const auto most = [&](float factor) { return static_cast<int32_t>(factor * strength); };
    const auto now = [&](float factor) { return static_cast<int32_t>(factor * strength * vigour); };
    return {.curInfantryAttack = now(weapon.infantryFactor),
            .maxInfantryAttack = most(weapon.infantryFactor),
            .curVehicleAttack = now(weapon.vehicleFactor),
            .maxVehicleAttack = most(weapon.vehicleFactor),
            .curArmorAttack = now(weapon.armorFactor),
            .maxArmorAttack = most(weapon.armorFactor),
            .curBuildingAttack = now(weapon.buildFactor),
            .maxBuildingAttack = most(weapon.buildFactor),
            .curShipAttack = now(weapon.shipFactor),
            .maxShipAttack = most(weapon.shipFactor),
            .curAirAttack = now(weapon.airFactor),
            .maxAirAttack = most(weapon.airFactor),
            .curSubAttack = now(weapon.subFactor),
            .maxSubAttack = most(weapon.subFactor)};
}

// Needs a unit whose maxHp isn't 0, as the share of its units still standing is divided by it.
static PArmedForcesInfo ForcesOf(const Unit& unit, const CombatWeaponInfo& weapon, float endurance)
{
    const MapObjAttr& attributes = unit.state.objAttr;
    const Unit::Supplies& supplies = unit.supplies;
    // Use in an hour, the counterpart of HoursLeft: a full load of 120 lasts 6 hours at endurance
    // 1, so 20 an hour; at 1.5 it's 120 / 9, cut to 13. The factor only tells whether the weapon
    // uses this supply at all, not how much.
    const auto use = [&](float factor, int32_t most) {
        return factor > 0 ? static_cast<int32_t>(static_cast<float>(most) / (Hours * endurance)) : 0;
    };
    // Multiplied before dividing: 100 units with 45 of 90 points make 50. In whole numbers, 45 /
    // 90 taken first would be 0.
    return {.curUnits = weapon.totalUnits * attributes.curHp / attributes.maxHp,
            .maxUnits = weapon.totalUnits,
            .normalMoveSpeed = std::round(attributes.speed * 10) / 10, // the client writes all its digits
            .normalRange = static_cast<int32_t>(attributes.range),
            .normalViewRadius = static_cast<int32_t>(attributes.viewRadius),
            .curCarryFood = supplies.food,
            .maxCarryFood = weapon.maxFood,
            .curCarryFuel = supplies.fuel,
            .maxCarryFuel = weapon.maxFuel,
            .curCarryBullet = supplies.bullets,
            .maxCarryBullet = weapon.maxBullet,
            .normalCostFood = use(weapon.foodFactor, weapon.maxFood),
            .normalCostOil = use(weapon.fuelFactor, weapon.maxFuel),
            .normalCostBullet = use(weapon.bulletFactor, weapon.maxBullet),
            .foodTime = HoursLeft(supplies.food, weapon.maxFood, endurance),
            .bulletTime = HoursLeft(supplies.bullets, weapon.maxBullet, endurance),
            .fuelTime = HoursLeft(supplies.fuel, weapon.maxFuel, endurance)};
}

// Lists first the goods that the city produces, with their limits, then whatever else is in store,
// without one.
static PCenterBuildingInfo CentreOf(const CityInfo& city, const Purse::Goods& stored)
{
    PCenterBuildingInfo info{.hasStorageInfo = true};
    for (const auto& [goods, stock] : city.resMap) {
        info.storage.push_back(Share(PStorageItem{goods, stock->num, stock->max}));
        // People stand in the list like other goods and also have fields of their own.
        if (goods == GT_PEOPLE) {
            info.populationProduct = stock->rate;
            info.curTotalPopulation = stock->num;
        }
    }
    // Goods from the first loop are skipped, or they would be listed twice. Of the others, those
    // used up aren't shown.
    for (const auto& [goods, count] : stored)
        if (count > 0 && !city.resMap.contains(goods)) info.storage.push_back(Share(PStorageItem{goods, count}));
    return info;
}

CityInfo CityOf(const EnterAttr& centre, const Purse::Goods& stored)
{
    CityInfo city{.id = centre.id, .type = centre.objAttr.weaType, ._name = centre._name, .level = centre.level};
    // Each of these goods gets an entry, also when there is nothing of it in store: its number is
    // then 0.
    for (const int32_t goods : Depot::Grown) {
        const auto known = stored.find(goods);
        // The rate is for an hour, 60 times what comes in a minute.
        city.resMap[goods] = Share(
            ResInfo{.num = known == stored.end() ? 0 : known->second, .rate = Depot::AMinute * 60, .max = Depot::Most});
    }
    return city;
}

// A troop gets armedForces, a building commonBuildingInfo, a centre its storage besides, and a
// facility both of the first two.
LCMapObjInfoRes::Data Details(const Unit& unit, const CombatWeaponInfo& weapon, const Battlefield& field,
                              const Purse::Goods& stored)
{
    const EnterAttr& object = unit.state;
    const MapObjAttr& attributes = object.objAttr;
    const Levels::Strength strength = field.StrengthOf(unit);
    const int32_t highest = field.UnitLevels().HighestOf(weapon);
    const bool isCity = BranchOf(object) == Branch::Centre;
    const bool isFacility = BranchOf(object) == Branch::Facility;
    // Facilities are asked for together with troops, before the other kinds, as they would
    // otherwise fall through to Building.
    LCMapObjInfoRes::Data details{.type = IsTroop(object) || isFacility ? Troop
                                          : isCity                      ? City
                                                                        : Building,
                                  ._name = object._name,
                                  .weaponId = weapon.id,
                                  .level = object.level,
                                  .maxLevel = highest,
                                  .attackInfo = AttackOf(weapon, strength.attack, field.VigourOf(unit))};
    // Rounded, while the attack is cut off: 25 at a strength of 1.5 is 37.5 and shows as 38 here,
    // but as 37 there.
    details.defenceInfo.normalDefense =
        static_cast<int32_t>(std::lround(static_cast<float>(weapon.defenceVal) * strength.defence));
    // Troops end here, so all that follows is about what stands still.
    if (IsTroop(object)) {
        details.armedForces = {Share(ForcesOf(unit, weapon, strength.endurance))};
        if (attributes.morale >= FullMorale) details.buffList = {Share(PNBuff{.buffId = Rested})};
        return details;
    }
    // A time of 0 goes out where there is nothing to wait for: a city isn't built, and an object
    // at its highest level can't be upgraded.
    details.commonBuildingInfo = {Share(
        PCommonBuildingInfo{._attributionName = object._pName,
                            .curDurability = attributes.curHp,
                            .maxDurability = attributes.maxHp,
                            .range = static_cast<int32_t>(attributes.range),
                            .viewRadius = static_cast<int32_t>(attributes.viewRadius),
                            .buildTime = isCity ? 0 : static_cast<int32_t>(Works::BuildingTime),
                            .upgradeTime = object.level < highest ? static_cast<int32_t>(Works::UpgradeTime) : 0})};
    // The store is needed twice: CityOf takes the goods that grow from it, and CentreOf adds the
    // rest.
    if (isCity) details.centerBuildingInfo = {Share(CentreOf(CityOf(object, stored), stored))};
    // It stands like a building and fights like a troop.
    if (isFacility) {
        PArmedForcesInfo forces = ForcesOf(unit, weapon, strength.endurance);
        // Its condition is shown in hit points, so these replace the units that ForcesOf has
        // worked out from the weapon.
        forces.curUnits = attributes.curHp;
        forces.maxUnits = attributes.maxHp;
        details.armedForces = {Share(forces)};
    }
    return details;
}

}
