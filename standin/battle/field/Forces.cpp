/*
 * Puts units on the field, refits them when their kind, level or technology changes, and works out
 * how well they fight and move. Add fills in what belongs to the side and hands over to Become,
 * which Improve uses again; Become takes hit points, range and sight from StrengthOf. Attack and
 * vigour aren't stored but computed on each call. Add, Become and SetState send nothing, so
 * whoever calls them must follow up if clients are to know at once.
 */
#include "standin/battle/field/Forces.h"

#include "protocol/messages/client/change.h"
#include "protocol/messages/client/move.h"
#include "protocol/messages/client/view.h"
#include "standin/world/Now.h"

#include <algorithm>
#include <cmath>
#include <tuple>
#include <utility>

namespace standin {

using namespace qv;

Side& Forces::Join(int64_t id, const std::string& name)
{
    return sides.try_emplace(id, Side{id, name}).first->second;
}

void Forces::Rename(Side& side, const std::string& name)
{
    // The new name is stored before the old one is compared with it, so the same name again sends
    // nothing.
    if (std::exchange(side.name, name) == name) return;
    for (Unit& unit : units) {
        if (unit.state.id.owner != side.id) continue;
        unit.state._pName = name;
        TellChange(unit);
    }
}

Unit& Forces::Add(Side& side, int32_t weapon, Vector2D place, int32_t level)
{
    const CombatWeaponInfo& row = *weapons.Get(weapon);
    Unit& unit = units.emplace_back();
    // Counted up before use: a side with made at 0 gives its next unit number 1. Together with the
    // owner this is the id that Find looks for.
    unit.state = {.id = {side.id, ++side.made},
                  ._pName = side.name,
                  ._name = row._name,
                  .gangId = side.alliance,
                  ._gangName = side.allianceName,
                  ._gangIcon = side.badge,
                  .curpos = place,
                  .curposOnRoad = false,
                  .lastUpdateTime = Time(),
                  .campId = side.area};
    unit.state.objAttr = {.coliRadius = row.collisionRadius,
                          .awareRadius = row.awareRadius,
                          .curState = {.value = 1 << MapObjState::IDLE},
                          .morale = row.morale};
    unit.supplies = {row.maxFood, row.maxFuel, row.maxBullet};
    // Comes after the id and the supplies: Become finds the side's technology by the owner, and
    // the speed depends on the fuel.
    Become(unit, weapon, level);
    std::tie(unit.state.skinId, unit.state.showSkinId) = side.skins[weapon];
    return unit;
}

void Forces::Become(Unit& unit, int32_t weapon, int32_t level)
{
    const CombatWeaponInfo& row = *weapons.Get(weapon);
    MapObjAttr& attributes = unit.state.objAttr;
    // Taken before maxHp is overwritten. A unit with 50 of 200 whose maximum becomes 300 gets 0.25
    // * 300 = 75; one without maxHp yet counts as whole.
    const float whole =
        attributes.maxHp > 0 ? static_cast<float>(attributes.curHp) / static_cast<float>(attributes.maxHp) : 1;
    unit.state.level = level;
    attributes.weaType = row.id;
    unit.state.cityLogoIconId = row.id == Weapon::City ? OwnerOf(unit).emblem : 0;
    // Needs the new level and weaType set above, because StrengthOf reads them from the unit.
    const Levels::Strength strength = StrengthOf(unit);
    attributes.orgType = row.armyType;
    if (unit.orders.empty()) attributes.speed = SpeedOf(unit); // else with its next order
    attributes.range = row.attackRange * strength.range;
    attributes.viewRadius = row.viewRadius * strength.sight;
    attributes.maxHp = static_cast<int32_t>(std::lround(row.hpFactor * strength.hitPoints));
    // Rounding mustn't kill: 1 of 1000 becomes 0.4 of 400, which rounds to 0 and is raised to 1.
    attributes.curHp = std::max(static_cast<int32_t>(std::lround(whole * static_cast<float>(attributes.maxHp))), 1);
}

Levels::Strength Forces::StrengthOf(const Unit& unit) const
{
    const int32_t weapon = unit.state.objAttr.weaType;
    Levels::Strength strength = levels.Of(weapon, unit.state.level);
    const auto side = sides.find(unit.state.id.owner);
    if (side != sides.end() && side->second.techs.contains(weapon)) strength *= side->second.techs.at(weapon);
    constexpr float ByOfficer = 0.1F;
    // All factors multiply: 1.5 for the level, 1.1 for technology and two officers make 1.5 * 1.1
    // * 1.2 = 1.98 times the hit points.
    strength *= {.hitPoints = 1 + ByOfficer * static_cast<float>(unit.officers.size())};
    // Leaves hit points, range, sight and speed alone, so what Become has stored stays right when
    // helped changes.
    if (unit.helped > 0) strength *= {.attack = 1.5f, .defence = 1.5f};
    return strength;
}

float Forces::VigourOf(const Unit& unit) const
{
    constexpr float Hungry = 0.5f, Disarmed = 0.5f;
    constexpr float Listless = 0.5f, FullMorale = 100;
    const MapObjAttr& attributes = unit.state.objAttr;
    float vigour = static_cast<float>(attributes.curHp) / static_cast<float>(attributes.maxHp);
    if (!IsTroop(unit.state)) return vigour;
    const CombatWeaponInfo& row = *weapons.Get(attributes.weaType);
    // From 0.5 without morale to 1 at 100. A troop with half its hit points, morale 50 and no
    // food, though it needs some, has 0.5 * 0.75 * 0.5 = 0.1875.
    vigour *= Listless + (1 - Listless) * static_cast<float>(attributes.morale) / FullMorale;
    if (row.foodFactor > 0 && unit.supplies.food == 0) vigour *= Hungry;
    if (row.bulletFactor > 0 && unit.supplies.bullets == 0) vigour *= Disarmed;
    return vigour;
}

float Forces::SpeedOf(const Unit& unit) const
{
    constexpr float Pushed = 0.5f;
    const CombatWeaponInfo& row = *weapons.Get(unit.state.objAttr.weaType);
    const bool isDry = row.fuelFactor > 0 && unit.supplies.fuel == 0;
    return row.moveSpeed * StrengthOf(unit).speed * (isDry ? Pushed : 1);
}

float Forces::FactorAgainst(const Unit& unit, const Unit& other) const
{
    // Against a kind that isn't in the table the factor is 0, so CanHurt is false and AttackOn
    // gives 0.
    const CombatArmyType* kind = kinds.armyTypeMap.Get(other.state.objAttr.orgType);
    return kind ? weapons.Get(unit.state.objAttr.weaType)->AttackFactor(kind->defenceType) : 0;
}

float Forces::AttackOn(const Unit& unit, const Unit& other) const
{
    return FactorAgainst(unit, other) * StrengthOf(unit).attack * VigourOf(unit);
}

void Forces::Improve(Side& side, int32_t weapon, const Levels::Strength& tech)
{
    // A missing entry starts with all factors at 1, so a first technology that changes nothing
    // ends here too.
    if (std::exchange(side.techs[weapon], tech) == tech) return;
    for (Unit& unit : units) {
        if (unit.state.id.owner != side.id || unit.state.objAttr.weaType != weapon) continue;
        Become(unit, weapon, unit.state.level);
        TellChange(unit);
    }
}

const Unit* Forces::Find(const MapObjId& id) const
{
    const auto found = std::ranges::find(units, id, [](const Unit& unit) { return unit.state.id; });
    return found == units.end() ? nullptr : &*found;
}

Unit* Forces::Find(const MapObjId& id)
{
    return const_cast<Unit*>(std::as_const(*this).Find(id));
}

Unit* Forces::FindOwn(const Side& side, const MapObjId& id)
{
    return id.owner == side.id ? Find(id) : nullptr;
}

Unit* Forces::FindOwnOrShared(const Side& side, const MapObjId& id)
{
    // Alliance 0 is none: without the check, a side outside alliances would share whatever has
    // owner 0.
    const bool isShared = side.alliance > 0 && id.owner == side.alliance;
    return isShared ? Find(id) : FindOwn(side, id);
}

Unit* Forces::FindTroop(const Side& side, const MapObjId& id)
{
    Unit* unit = FindOwn(side, id);
    return unit && IsTroop(unit->state) ? unit : nullptr;
}

void Forces::SetState(Unit& unit, int32_t state)
{
    constexpr int32_t TransportPlane = 102, Submarine = 207; // army types
    int32_t& current = unit.state.objAttr.curState.value;
    // Whoever guards a place stays dug in, whatever else he does there, and a submarine under water wherever it goes.
    const bool isDugIn = (unit.post || unit.state.objAttr.orgType == Submarine) && state != MapObjState::DEAD &&
                         Has(unit.state, MapObjState::SpecialBehavior1);
    current = 1 << state | isDugIn << MapObjState::SpecialBehavior1;
    if (unit.state.objAttr.orgType == TransportPlane && state == MapObjState::MOVE)
        current |= 1 << MapObjState::Supplying;
    unit.state.lastUpdateTime = Time();
}

// Whoever sees them sees them anew.
void Forces::Dress(Side& side, int32_t weapon, int32_t effect, int32_t look)
{
    side.skins[weapon] = {effect, look};
    MoveToLeave::Data changed;
    for (Unit& unit : units) {
        if (unit.state.id.owner != side.id || unit.state.objAttr.weaType != weapon) continue;
        if (unit.state.skinId == effect && unit.state.showSkinId == look) continue;
        unit.state.skinId = effect;
        unit.state.showSkinId = look;
        unit.state.lastUpdateTime = Time();
        unit.seenBy.clear();
        changed.leaveList.push_back(unit.state.id);
    }
    if (!changed.leaveList.empty()) TellAll<MoveToLeave>(changed);
}

int64_t Forces::Time()
{
    // With a last stamp of 1000, a clock at 990 or 1000 gives 1001, so stamps keep growing even
    // when the clock stands still or goes back.
    return lastTime = std::max(lastTime + 1, Now());
}

void Forces::TellChange(Unit& unit)
{
    unit.state.lastUpdateTime = Time();
    TellAll<NotifyChange>({.mapObj = unit.state});
}

}
