/*
 * Each troop has a queue of orders, of which the front one is carried out. Order fills the queue,
 * and Begin turns its front into a target to fight or, through SetOut, into a way in destList.
 * Walk moves the unit along that way step by step; at its end Finish takes the order off, and
 * onArrival hears of it. Finish doesn't start the next order: that takes a call of GoOn or Begin.
 * Begin and Finish also set the speed back to the usual one, which Hasten and KeepTogether change
 * in between.
 */
#include "standin/battle/field/Marches.h"

#include "protocol/messages/client/move.h"
#include "standin/battle/field/Places.h"

#include <algorithm>
#include <limits>

namespace standin {

using namespace qv;
using qvio::Share;

// --- Orders

void Marches::Order(Side& side, const MapObjId& id, const ExecuteListBean& order, bool waits)
{
    Unit* unit = forces.FindTroop(side, id);
    if (!unit) return;
    // An order that waits ends a patrol or a following as well.
    unit->beat.reset();
    unit->leader.reset();
    if (!waits) {
        unit->orders.clear();
        onRecall(*unit);
    }
    unit->orders.push_back(Share(order));
    if (auto& way = unit->orders.back()->pathList; way.empty()) way = {order.despos};
    // Begin would end the work in hand, so a waiting order stays unbegun while the unit works,
    // even if it is the first in the queue.
    const bool isBusy = waits && unit->work;
    if (unit->orders.size() == 1 && !isBusy) Begin(*unit);
    TellOrders(*unit);
}

// Needs at least one order. Unless the order is finished at once, the unit gets either a target,
// and then no way is set here, or a way: to the shore for boarding a ship, else along pathList,
// also when the target can't be found.
void Marches::Begin(Unit& unit)
{
    const ExecuteListBean& order = *unit.orders.front();
    const Unit* foe = forces.Find(order.targetId);
    unit.target.reset();
    unit.post.reset();
    // Trucks and engineers of an army that attacks stay where they are.
    if (foe && order.eventType == Attack && unit.state.objAttr.range <= 0) return Finish(unit);
    bases.SendOut(unit);
    if (unit.work || unit.shelled) works.End(unit);
    if (Has(unit.state, MapObjState::ATTACK)) Halt(unit);
    // Takes off the haste or army pace of an earlier order, before KeepTogether may set a new one.
    SetUsualSpeed(unit);
    // A capture takes the way even if the unit could fight from afar, as it has to get to the
    // place itself.
    if (foe && diplomacy.AreFoes(unit.state.id.owner, foe->state.id.owner) && unit.state.objAttr.range > 0 &&
        order.eventType != Capture && borders.MayAttack(unit.state.id.owner, *foe) && CanFight(unit, *foe))
        unit.target = order.targetId;
    else if (foe && order.eventType == Enter && Bases::NeedsShore(unit, *foe))
        SetOut(unit, {ShoreFor(unit, *foe)});
    else
        SetOut(unit, order.pathList);
    if (order.eventType == Attack) KeepTogether(unit);
}

// Leaves the next order at the front, not begun. Without any orders it merely halts the unit,
// which Stop and Walk may ask for.
void Marches::Finish(Unit& unit)
{
    unit.target.reset();
    Halt(unit);
    if (unit.orders.empty()) return;
    unit.orders.erase(unit.orders.begin());
    SetUsualSpeed(unit);
    if (!unit.orders.empty()) unit.orders.front()->pathList = {unit.orders.front()->despos}; // from where it is now
    TellOrders(unit);
}

void Marches::GoOn(Unit& unit)
{
    // Copied before Begin, as Halt in there may clear destList. With nothing left of the way, the
    // order keeps its own pathList.
    if (!unit.state.destList.empty()) unit.orders.front()->pathList = unit.state.destList;
    Begin(unit);
}

void Marches::Stop(Side& side, const MapObjId& id)
{
    Unit* unit = forces.FindTroop(side, id);
    if (!unit) return;
    unit->beat.reset();
    unit->leader.reset();
    unit->post.reset();
    if (unit->work || unit->shelled) works.End(*unit);
    onRecall(*unit);
    // Drops those that wait, so that Finish takes off the last one and leaves the queue empty.
    unit->orders.resize(std::min<size_t>(unit->orders.size(), 1));
    Finish(*unit);
}

void Marches::DropWaiting(Side& side, const MapObjId& id)
{
    Unit* unit = forces.FindTroop(side, id);
    if (!unit || unit->orders.size() < 2) return;
    unit->orders.resize(1);
    TellOrders(*unit);
}

// Each waiting order gets its way from where the one before it ends; the first is left as it is.
// The unit is const, yet its orders do change, as they are reached through pointers.
void Marches::TellOrders(const Unit& unit) const
{
    // Clients draw the ways of those that wait.
    for (size_t i = 1; i < unit.orders.size(); ++i)
        unit.orders[i]->pathList = FindWay(unit, unit.orders[i - 1]->despos, {unit.orders[i]->despos});
    Forces::Tell<AddExecuteListRep>(forces.OwnerOf(unit), {.id = unit.state.id, .eventList = unit.orders});
}

void Marches::GoTo(Side& side, const MapObjId& id, int32_t order, const MapObjId& target, bool waits)
{
    // Takes the place where the target is now. If that moves later, despos doesn't go with it.
    if (const Unit* place = forces.Find(target))
        Order(side, id, {.eventType = order, .despos = place->state.curpos, .targetId = target}, waits);
}

void Marches::Deploy(Side& side, const MapObjId& id)
{
    Unit* unit = forces.FindTroop(side, id);
    if (!unit || !unit->house) return;
    const Unit* house = forces.Find(*unit->house);
    // Copied before SendOut, so that it doesn't matter what becomes of the house there. A rally of
    // (0, 0) counts as none, and the unit then gets no order.
    const Vector2D place = house ? house->rally : Vector2D();
    bases.SendOut(*unit);
    if (place != Vector2D()) Order(side, id, {.eventType = Move, .despos = PlaceBesideOthers(*unit, place)});
}

// Marks the unit as dead and tells of it, but doesn't take it out of forces.units.
void Marches::Disband(Side& side, const MapObjId& id)
{
    Unit* unit = forces.FindTroop(side, id);
    if (!unit) return;
    forces.SetState(*unit, MapObjState::DEAD);
    forces.TellChange(*unit);
}

void Marches::Supply(const MapObjId& troop, const Unit::Supplies& supplies)
{
    Unit* unit = forces.Find(troop);
    if (!unit) return;
    const float before = forces.SpeedOf(*unit);
    unit->supplies = supplies;
    const float now = forces.SpeedOf(*unit);
    if (now == before) return;
    // Scales the speed it has now, so that haste lasts: if the usual speed drops from 10 to 5, a
    // hastened 15 becomes 7.5. An attacker's pace is then worked out anew with its army.
    SetSpeed(*unit, unit->state.objAttr.speed * now / before);
    if (!unit->orders.empty() && unit->orders.front()->eventType == Attack) KeepTogether(*unit);
}

// --- Company

// Whoever came first would fall alone: all go as fast as the slowest, aircraft too. Ships have a way of their own.
void Marches::KeepTogether(const Unit& unit)
{
    // Both distances are measured from the given unit, which needs an order at its front.
    constexpr float InArmy = 200, SameAim = 150; // of another who is sent there, too
    const auto isAtSea = [](const Unit& each) { return BranchOf(each.state) == Branch::Sea; };
    const auto goesAlong = [&](const Unit& each) {
        return !each.orders.empty() && each.orders.front()->eventType == Attack &&
               Distance(each.orders.front()->despos, unit.orders.front()->despos) < SameAim;
    };
    std::vector<Unit*> army;
    for (Unit& each : forces.units)
        if (each.state.id.owner == unit.state.id.owner && isAtSea(each) == isAtSea(unit) && goesAlong(each) &&
            Distance(each.state.curpos, unit.state.curpos) < InArmy)
            army.push_back(&each);
    // Starts from the usual speeds and not the present ones, so that an army can get faster again
    // once its slowest unit has left.
    float slowest = forces.SpeedOf(unit);
    for (const Unit* each : army)
        slowest = std::min(slowest, forces.SpeedOf(*each));
    for (Unit* each : army)
        SetSpeed(*each, slowest);
}

void Marches::SetSpeed(Unit& unit, float speed)
{
    // The exchange stores the new speed and gives back the old one, so clients hear of real
    // changes only.
    if (std::exchange(unit.state.objAttr.speed, speed) != speed) forces.TellChange(unit);
}

void Marches::SetUsualSpeed(Unit& unit)
{
    SetSpeed(unit, forces.SpeedOf(unit));
}

void Marches::Hasten(Unit& unit)
{
    constexpr float Haste = 1.5f; // of the usual speed
    // Builds on the present speed, so two calls in a row make 1.5 * 1.5 = 2.25 times as much.
    SetSpeed(unit, unit.state.objAttr.speed * Haste);
}

void Marches::Follow(Side& side, const MapObjId& id, const MapObjId& leader)
{
    Unit* unit = forces.FindTroop(side, id);
    const Unit* troop = forces.Find(leader);
    if (!unit || !troop || id == leader) return;
    // Ships stay on the water, and nobody keeps up with aircraft but others.
    if (BranchOf(unit->state) != Branch::Air && BranchOf(unit->state) != BranchOf(troop->state)) return;
    bases.SendOut(*unit);
    Stop(side, id);
    // Whoever has followed it until now leads: they would lead each other across the map.
    for (Unit* ahead = forces.Find(leader); ahead && ahead->leader; ahead = forces.Find(*ahead->leader))
        if (*ahead->leader == id) {
            // If B follows C, C follows this unit, and this unit shall now follow B, then C is let
            // go. Without that the chain would be a ring, and this loop wouldn't end the next
            // time.
            ahead->leader.reset();
            break;
        }
    // Comes after Stop, which clears the leader.
    unit->leader = leader;
}

// Needs a leader. Followers of the same leader are ranked by their address in forces.units, so
// that each gets a place of its own without storing it.
void Marches::KeepUp(Unit& unit)
{
    const Unit* leader = forces.Find(*unit.leader);
    if (!leader) return unit.leader.reset();
    const auto isBefore = [&](const Unit& other) { return other.leader == unit.leader && &other < &unit; };
    auto before = 1 + std::ranges::count_if(forces.units, isBefore);
    // Counts down at each place where the unit can stand. The first follower starts with 1: it
    // passes over the leader's own place and takes the next; the second starts with 2 and goes one
    // further. This needs FindPlace to ask once per place, from the centre outwards.
    const Vector2D place = FindPlace(unit, leader->state.curpos, [&](const Vector2D&) { return before-- == 0; });
    // Exactly there only once he stands.
    const float aside = Has(leader->state, MapObjState::MOVE) ? Gap : 1;
    if (Distance(place, unit.state.curpos) > aside) SetOut(unit, {place});
}

// --- Ways

Vector2D Marches::PlaceFor(const Unit& unit, const Vector2D& place) const
{
    return ground.PlaceFor(BranchOf(unit.state), place);
}

// Tries the spiral from its centre outwards, up to about 22 * sqrt(399) = 439 away. A place will
// do if PlaceFor leaves it unchanged and isFree agrees. If none does, the centre is the answer,
// though it may be taken.
Vector2D Marches::FindPlace(const Unit& unit, const Vector2D& goal,
                            const std::function<bool(const Vector2D&)>& isFree) const
{
    constexpr size_t Far = 400; // places
    const Vector2D centre = PlaceFor(unit, goal);
    for (size_t i = 0; i < Far; ++i) {
        const Vector2D place = PlaceInCompany(centre, i);
        if (PlaceFor(unit, place) == place && isFree(place)) return place;
    }
    return centre;
}

Vector2D Marches::PlaceBesideOthers(const Unit& unit, const Vector2D& goal) const
{
    const auto flies = [](const Unit& each) { return BranchOf(each.state) == Branch::Air; };
    const auto isInTheWay = [&](const Unit& other, const Vector2D& place) {
        if (&other == &unit || other.state.id.owner != unit.state.id.owner || !IsTroop(other.state)) return false;
        // Whoever has orders counts where the last one ends and not where it is now, so units sent
        // off one after another spread out. The rest count where they stand, unless they are in a
        // house, and aircraft don't block ground units.
        if (!other.orders.empty()) return Touch(other.orders.back()->despos, place);
        return !other.house && flies(other) == flies(unit) && Touch(other.state.curpos, place);
    };
    return FindPlace(unit, goal, [&](const Vector2D& place) {
        return std::ranges::none_of(forces.units, [&](const Unit& other) { return isInTheWay(other, place); });
    });
}

bool Marches::CanReach(const Unit& unit, const Unit& foe) const
{
    // Measured from the closest point the unit can get to, up to the edge of the foe: with 80
    // between them, a radius of 10 and a range of 60, the remaining 70 is too far. What isn't a
    // troop passes without this test.
    const Vector2D nearest = PlaceFor(unit, foe.state.curpos);
    return !IsTroop(unit.state) ||
           Distance(nearest, foe.state.curpos) - foe.state.objAttr.coliRadius < unit.state.objAttr.range;
}

bool Marches::CanFight(const Unit& unit, const Unit& foe) const
{
    return forces.CanHurt(unit, foe) && CanReach(unit, foe);
}

Vector2D Marches::ShoreFor(const Unit& troop, const Unit& ship) const
{
    constexpr float Aside = 100;
    const Vector2D& sea = ship.state.curpos;
    Vector2D nearest;
    float least = std::numeric_limits<float>::max();
    for (const Vector2D& aside : {Vector2D(), {Aside, 0}, {-Aside, 0}, {0, Aside}, {0, -Aside}}) {
        const Vector2D shore = PlaceFor(troop, sea + aside);
        Vector2D last = troop.state.curpos;
        // The stretch between shore and ship counts double against the march. A shore 20 from the
        // ship after a march of 300 costs 340, one 60 away after 100 costs 220 and wins.
        float way = 2 * Distance(shore, sea);
        for (const Vector2D& place : FindWay(troop, last, {shore}))
            way += Distance(std::exchange(last, place), place);
        if (way < least) nearest = shore, least = way;
    }
    return nearest;
}

std::vector<Vector2D> Marches::FindWay(const Unit& unit, Vector2D from, const std::vector<Vector2D>& places) const
{
    static const Ways air;
    const Branch branch = BranchOf(unit.state);
    const Ways& ways = branch == Branch::Air ? air : branch == Branch::Sea ? ground.sea : ground.roads;
    std::vector<Vector2D> way;
    for (const Vector2D& each : places) {
        // Each place is first moved to where this branch can be, and the next leg starts from
        // there, so the legs join up.
        const Vector2D place = PlaceFor(unit, each);
        std::ranges::copy(ways.Find(from, place), std::back_inserter(way));
        from = place;
    }
    return way;
}

// That it walks or stops tells clients where it is, and nothing else.
static bool DoesMore(const Unit& unit)
{
    // The states are bit numbers in curState, which can hold several at once.
    constexpr int32_t More =
        1 << MapObjState::ATTACK | 1 << MapObjState::SpecialBehavior1 | 1 << MapObjState::SpecialBehavior2;
    return unit.state.objAttr.curState.value & More;
}

void Marches::SetOut(Unit& unit, const std::vector<Vector2D>& places)
{
    // A move message has no word of the attack or special state that ends here, so Halt tells the
    // whole change first.
    if (DoesMore(unit)) Halt(unit);
    unit.state.destList = FindWay(unit, unit.state.curpos, places);
    // SetState may switch supplying on as the unit starts to move. Comparing before and after
    // tells clients just when that happens.
    const bool hasSupplied = Has(unit.state, MapObjState::Supplying);
    forces.SetState(unit, MapObjState::MOVE);
    forces.TellAll<MoveBroadcast>({.id = unit.state.id, .curPos = unit.state.curpos, .toList = unit.state.destList});
    if (!hasSupplied && Has(unit.state, MapObjState::Supplying)) forces.TellChange(unit);
}

void Marches::Halt(Unit& unit)
{
    // Has to be read before SetState changes it.
    const bool didMore = DoesMore(unit) || Has(unit.state, MapObjState::Supplying);
    unit.state.destList.clear();
    forces.SetState(unit, MapObjState::IDLE);
    if (didMore)
        forces.TellChange(unit);
    else
        forces.TellAll<MoveStopBroadcast>({.id = unit.state.id, .curpos = unit.state.curpos});
}

// What is left of a step carries over to the next leg: at speed 10 for one second, with legs of 4
// and 20, the unit passes the first point and goes 6 on. With no way at all it counts as arrived.
bool Marches::Advance(Unit& unit, float seconds)
{
    EnterAttr& state = unit.state;
    float left = state.objAttr.speed * seconds;
    while (!state.destList.empty()) {
        const Vector2D way = state.destList.front() - state.curpos;
        const float length = Length(way);
        // A point right where the unit stands has length 0 and is dropped below, so the division
        // is by more than 0.
        if (length > left) {
            state.orientation = way * (1 / length);
            state.curpos = state.curpos + state.orientation * left;
            return false;
        }
        left -= length;
        state.curpos = state.destList.front();
        state.destList.erase(state.destList.begin());
    }
    return true;
}

void Marches::Walk(Unit& unit, float seconds)
{
    if (!Advance(unit, seconds)) return;
    // Holds on to the order, as Finish takes it out of the queue. onArrival comes last, so that it
    // finds the unit halted and may give it new orders.
    const auto order = unit.orders.empty() ? nullptr : unit.orders.front();
    Finish(unit);
    if (order) onArrival(unit, *order);
}

}
