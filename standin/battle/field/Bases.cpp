/*
 * Puts troops into buildings, ships and planes and gets them out again at places where they can
 * stand. A troop's house is an id on the troop itself, and the house keeps no list: who is inside
 * is found by going through the units, so setting or clearing that id is enough to board or leave.
 * The tests CanSendOut, CanGetIn and CanPutDown change nothing and don't run within SendOut or
 * PutDown; the caller has to ask them before.
 */
#include "standin/battle/field/Bases.h"

#include "standin/battle/field/Places.h"

#include <algorithm>

namespace standin {

using namespace qv;

constexpr float Landing = 200; // how far boats go

const Unit& Bases::PutInto(Side& side, int32_t weapon, int32_t level, MapObjId house)
{
    const Unit* place = forces.Find(house);
    Unit& unit = forces.Add(side, weapon, place ? place->state.curpos : side.home, level);
    unit.house = house;
    return unit;
}

std::vector<const Unit*> Bases::In(const MapObjId& house) const
{
    std::vector<const Unit*> inside;
    for (const Unit& unit : forces.units)
        if (unit.house == house && !Has(unit.state, MapObjState::DEAD)) inside.push_back(&unit);
    return inside;
}

bool Bases::NeedsShore(const Unit& troop, const Unit& house)
{
    return IsTroop(house.state) && BranchOf(troop.state) == Branch::Land;
}

bool Bases::IsFarFromShore(const MapObjId& troop) const
{
    const Unit* unit = forces.Find(troop);
    const Unit* house = unit && unit->house ? forces.Find(*unit->house) : nullptr;
    // False also for a troop that is unknown or not in a house, so CanSendOut tests for these
    // itself.
    return house && NeedsShore(*unit, *house) &&
           Distance(ground.MeadowAt(house->state.curpos), house->state.curpos) >= Landing;
}

bool Bases::IsInFlight(const MapObjId& troop) const
{
    const Unit* unit = forces.Find(troop);
    const Unit* plane = unit && unit->house ? forces.Find(*unit->house) : nullptr;
    return plane && BranchOf(plane->state) == Branch::Air && Has(plane->state, MapObjState::MOVE);
}

bool Bases::CanSendOut(const MapObjId& troop) const
{
    const Unit* unit = forces.Find(troop);
    return unit && unit->house && forces.Find(*unit->house) && !IsFarFromShore(troop);
}

bool Bases::CanGetIn(const Unit& troop, const Unit& house)
{
    return !NeedsShore(troop, house) || Distance(troop.state.curpos, house.state.curpos) < Landing;
}

bool Bases::CanPutDown(const Side& side, const MapObjId& carrier, const Vector2D& place) const
{
    constexpr float Beach = 100;
    const Unit* ship = forces.FindOwn(side, carrier);
    // Whatever isn't an own carrier ship passes. A ship needs land and water close to the place:
    // less than 100 between the nearest of each.
    return !ship || !IsCarrier(*ship) || BranchOf(ship->state) != Branch::Sea ||
           Distance(ground.MeadowAt(place), ground.WaterAt(place)) < Beach;
}

// Well within the land: beaches don't follow the borders of blocks.
static bool IsDry(const Ground& ground, const Vector2D& place)
{
    constexpr float Beach = 11;
    // Four points 11 away have to lie on land themselves, which they do if Nearest gives them back
    // unchanged.
    const Vector2D around[] = {{Beach, 0}, {-Beach, 0}, {0, Beach}, {0, -Beach}};
    return std::ranges::all_of(
        around, [&](const Vector2D& aside) { return ground.roads.Nearest(place + aside) == place + aside; });
}

bool Bases::IsFree(const Vector2D& place, const Unit& troop) const
{
    const auto flies = [](const Unit& unit) { return BranchOf(unit.state) == Branch::Air; };
    // Planes and the rest don't stand in each other's way, those in a house take no place, and the
    // troop doesn't block itself.
    return std::ranges::none_of(forces.units, [&](const Unit& other) {
        return &other != &troop && IsTroop(other.state) && !other.house && flies(other) == flies(troop) &&
               Touch(other.state.curpos, place);
    });
}

constexpr size_t Far = 400; // places

Vector2D Bases::PlaceAshore(const Vector2D& near, const Unit& troop) const
{
    const Vector2D shore = ground.MeadowAt(near);
    // The first place that fits wins. If none of the 400 does, it is the shore itself, even if
    // somebody stands there.
    for (size_t i = 0; i < Far; ++i)
        if (const Vector2D place = PlaceInCompany(shore, i); IsDry(ground, place) && IsFree(place, troop)) return place;
    return shore;
}

Vector2D Bases::FreePlace(const Vector2D& near, const Unit& troop) const
{
    const Branch branch = BranchOf(troop.state);
    const Vector2D nearest = ground.PlaceFor(branch, near);
    for (size_t i = 0; i < Far; ++i) {
        const Vector2D place = PlaceInCompany(nearest, i);
        if (ground.PlaceFor(branch, place) == place && IsFree(place, troop)) return place;
    }
    return nearest;
}

Vector2D Bases::PlaceOutside(const Unit& house, const Unit& troop) const
{
    return FreePlace(house.state.curpos + Vector2D{30, 30}, troop);
}

void Bases::SendOut(Unit& troop)
{
    if (!troop.house) return;
    // The house is cleared before it is looked up: if it is gone, the troop is still outside
    // afterwards and stays where it was.
    const Unit* house = forces.Find(*std::exchange(troop.house, {}));
    if (!house) return;
    troop.state.curpos =
        NeedsShore(troop, *house) ? PlaceAshore(house->state.curpos, troop) : PlaceOutside(*house, troop);
    troop.state.lastUpdateTime = forces.Time();
}

bool Bases::IsCarrier(const Unit& unit)
{
    return unit.state.objAttr.weaType == Weapon::Transport || unit.state.objAttr.weaType == Weapon::Carrier;
}

int32_t Bases::RoomIn(const Unit& carrier) const
{
    return static_cast<int32_t>(forces.weapons.Get(carrier.state.objAttr.weaType)->loadFactor);
}

bool Bases::HasRoom(const Unit& house) const
{
    // Only carriers have a limit. With room for 5, a sixth is refused, since 5 < 5 fails.
    return !IsCarrier(house) || std::ssize(In(house.state.id)) < RoomIn(house);
}

bool Bases::Embark(const Side& side, const MapObjId& troop)
{
    const Unit* carrier = forces.FindOwn(side, troop);
    // True for whatever isn't an own carrier: nobody has to get in there. A carrier gives false if
    // no land troops are inside, for a plane after it has taken in those who wait.
    if (!carrier || !IsCarrier(*carrier)) return true;
    if (BranchOf(carrier->state) == Branch::Air) Board(*carrier);
    return std::ranges::any_of(In(troop), [](const Unit* unit) { return BranchOf(unit->state) == Branch::Land; });
}

void Bases::Board(const Unit& plane)
{
    constexpr float Below = 48;
    const auto distance = [&](const Unit& unit) { return Distance(unit.state.curpos, plane.state.curpos); };
    const auto waitsHere = [&](const Unit& unit) {
        return unit.state.objAttr.weaType == Weapon::Infantry && !unit.house &&
               unit.state.id.owner == plane.state.id.owner && distance(unit) < Below &&
               unit.state.objAttr.curState.value == 1 << MapObjState::IDLE;
    };
    // One passenger a round, the nearest first. Boarding sets the house, so the next round counts
    // the passenger in HasRoom and no longer finds it waiting; that ends the loop.
    while (!Has(plane.state, MapObjState::MOVE) && HasRoom(plane)) {
        Unit* nearest = nullptr;
        for (Unit& unit : forces.units)
            if (waitsHere(unit) && (!nearest || distance(unit) < distance(*nearest))) nearest = &unit;
        if (!nearest) return;
        nearest->house = plane.state.id;
        nearest->post.reset();
        nearest->leader.reset();
    }
}

void Bases::PutDown(const Unit& carrier, const Vector2D& place)
{
    const bool isShip = BranchOf(carrier.state) == Branch::Sea;
    for (Unit& unit : forces.units)
        if (unit.house == carrier.state.id && BranchOf(unit.state) == Branch::Land) {
            // SendOut clears the house and sets the time; the place that it finds is then replaced
            // by one near the target. Each is placed before the next one looks, so the next one
            // avoids that spot.
            SendOut(unit);
            unit.state.curpos = isShip ? PlaceAshore(place, unit) : FreePlace(place, unit);
        }
}

bool Bases::Rally(const Side& side, const MapObjId& base, const Vector2D& place)
{
    Unit* unit = forces.FindOwn(side, base);
    if (unit) unit->rally = place;
    return unit;
}

void Bases::Raise(const MapObjId& troop, int32_t level)
{
    Unit* unit = forces.Find(troop);
    if (!unit) return;
    forces.Become(*unit, unit->state.objAttr.weaType, level);
    forces.TellChange(*unit);
}

void Bases::Encourage(const MapObjId& troop, int32_t moreMorale)
{
    Unit* unit = forces.Find(troop);
    if (!unit) return;
    unit->state.objAttr.morale += moreMorale;
    forces.TellChange(*unit);
}

void Bases::Hurt(const MapObjId& id, float share)
{
    // The share is of the full strength, not of what is left: 0.25 of 1000 takes 250, at 300 as
    // well as at 1000.
    if (Unit* unit = forces.Find(id))
        unit->state.objAttr.curHp -= static_cast<int32_t>(static_cast<float>(unit->state.objAttr.maxHp) * share);
}

}
