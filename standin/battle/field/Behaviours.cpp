/*
 * Starts, carries on and ends the special behaviours of units. What needs a journey becomes a
 * march order with the behaviour in its moveType, and Arrive takes it up at the goal; the rest
 * starts on the spot as a timed work or as shelling. Bits in curState show what a unit is doing,
 * and End reads them to tell how to break it off.
 */
#include "standin/battle/field/Behaviours.h"

#include "standin/battle/field/Places.h"

namespace standin {

using namespace qv;

void Behaviours::Begin(Side& side, const MapObjId& id, int32_t behaviour, const Vector2D& place)
{
    constexpr float LookingAround = 6; // seconds
    Unit* unit = forces.FindTroop(side, id);
    if (!unit) return;
    const bool isHere = place == Vector2D();
    if (isHere) bases.SendOut(*unit);
    // A carrier goes to the very place, as it puts its troops down there; others get a spot of
    // their own beside it.
    const Vector2D there = isHere                    ? unit->state.curpos
                           : Bases::IsCarrier(*unit) ? place
                                                     : marches.PlaceBesideOthers(*unit, place);
    switch (behaviour) {
    case MapObjState::SpecialBehavior1:
        return marches.Order(side, id, {.eventType = Marches::Hold, .despos = there, .moveType = behaviour});
    case MapObjState::SpecialBehavior2:
        // Without a place this is a scout's look around, which uncovers at its end. With one it is
        // a bombardment, aimed at the place itself and not at the spot beside others.
        return isHere ? works.Start(*unit, MapObjState::Executing2, LookingAround,
                                    [this](const Unit& scout) { fights.Uncover(scout); })
                      : Bombard(side, *unit, place);
    case MapObjState::STATE_FLOATINGUP:
        unit->state.objAttr.curState.value &= ~(1 << MapObjState::SpecialBehavior1);
        return works.End(*unit);
    case MapObjState::STATE_DIVING:
    case MapObjState::STATE_SNEAKATTACK:
        marches.Stop(side, id);
        return DigIn(*unit);
    }
}

void Behaviours::Arrive(Unit& unit, int32_t behaviour, const Vector2D& place)
{
    if (behaviour == MapObjState::SpecialBehavior2) return fights.Shell(unit, place);
    // Any other behaviour means holding the place: an idle unit that has been drawn away walks
    // back to its post.
    if (behaviour != MapObjState::SpecialBehavior1)
        unit.post = unit.state.curpos;
    else
        Bases::IsCarrier(unit) ? bases.PutDown(unit, place) : DigIn(unit);
}

static bool Flies(const Unit& gun)
{
    constexpr int32_t Bombers = 103; // army type
    return gun.state.objAttr.orgType == Bombers;
}

static bool Reaches(const Unit& gun, const Vector2D& place)
{
    constexpr float Spread = 30; // 29 guns that fire together aim so far beside the place in their reach
    // With a range of 100, artillery may aim at a place 130 away, but a bomber must come within
    // 100.
    return Distance(place, gun.state.curpos) <= gun.state.objAttr.range + (Flies(gun) ? 0 : Spread);
}

bool Behaviours::IsOutOfRange(Side& side, const MapObjId& id, int32_t behaviour, const Vector2D& place) const
{
    const Unit* unit = forces.FindTroop(side, id);
    return unit && behaviour == MapObjState::SpecialBehavior2 && place != Vector2D() && !Flies(*unit) &&
           !Reaches(*unit, place);
}

void Behaviours::Bombard(Side& side, Unit& gun, const Vector2D& place)
{
    EnterAttr& state = gun.state;
    // In reach it leaves its base, halts and fires at once. Out of reach artillery does nothing,
    // while a bomber flies there and Arrive begins the shelling.
    if (Reaches(gun, place)) {
        bases.SendOut(gun);
        marches.Stop(side, state.id);
        return fights.Shell(gun, place);
    }
    if (!Flies(gun)) return;
    marches.Order(side, state.id,
                  {.eventType = Marches::Hold, .despos = place, .moveType = MapObjState::SpecialBehavior2});
    // Set while it is still on its way, so that End knows a bombing run by it and sends the plane
    // home.
    state.objAttr.curState.value |= 1 << MapObjState::SpecialBehavior2;
    forces.TellChange(gun);
}

void Behaviours::DigIn(Unit& unit)
{
    constexpr float DiggingIn = 3; // seconds
    // The post and the bit come when the three seconds are over, not when the digging begins.
    works.Start(unit, MapObjState::Executing, DiggingIn, [](Unit& army) {
        army.post = army.state.curpos;
        army.state.objAttr.curState.value |= 1 << MapObjState::SpecialBehavior1;
    });
}

void Behaviours::End(Side& side, const MapObjId& id)
{
    Unit* unit = forces.FindTroop(side, id);
    if (!unit) return;
    // Read first, because ending the march or the work can change the state.
    const bool isBombing = Flies(*unit) && Has(unit->state, MapObjState::SpecialBehavior2);
    Has(unit->state, MapObjState::MOVE) ? marches.Stop(side, id) : works.End(*unit);
    // Home: it would stay above the guns that fire at it.
    if (const Unit* city = isBombing ? forces.Find(land.CityOf(*unit)) : nullptr)
        marches.Order(
            side, id,
            {.eventType = Marches::Move, .despos = marches.PlaceBesideOthers(*unit, bases.PlaceOutside(*city, *unit))});
}

void Behaviours::Hurry(Side& side, const MapObjId& id)
{
    // They have no other special behaviour.
    constexpr int32_t Trucks = 5, EngineeringCars = 20, TransportPlanes = 102, Warships = 202; // army types
    Unit* unit = forces.FindTroop(side, id);
    // The look at the first order below relies on this: a unit on the move is taken to have one.
    if (!unit || !Has(unit->state, MapObjState::MOVE)) return;
    // Whoever storms a place goes there with his army.
    if (unit->orders.front()->eventType == Marches::Move) marches.Hasten(*unit);
    MapObjAttr& kind = unit->state.objAttr;
    if (kind.orgType != Trucks && kind.orgType != EngineeringCars && kind.orgType != TransportPlanes &&
        kind.orgType != Warships)
        return;
    // For these kinds the bit means haste. On others it marks a unit that has dug in, so they must
    // not get this far.
    kind.curState.value |= 1 << MapObjState::SpecialBehavior1;
    forces.TellChange(*unit);
}

}
