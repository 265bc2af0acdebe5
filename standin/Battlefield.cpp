/*
 * Runs a small battle in steps of time and reports it to one connected client. Orders pile up in a
 * queue on each unit, whose front entry is the one being carried out; Pass then lets each living
 * unit work, fight, walk or look for a foe, and afterwards clears away the dead and updates the
 * view. Units refer to each other by id and not by pointer, because the vector that holds them
 * grows and shrinks. State changes go through SetState, Halt and SetOut, which keep the state
 * bits, the time stamp and the messages to the client in step.
 */
#include "standin/Battlefield.h"

#include "protocol/messages/client/attack.h"
#include "protocol/messages/client/change.h"
#include "protocol/messages/client/move.h"
#include "protocol/messages/client/view.h"
#include "standin/Now.h"

#include <algorithm>
#include <cmath>

namespace standin {

using namespace qv;
using qvio::Share;

namespace {

constexpr int City = 2005;
constexpr int Vanguard[] = {1003, 1003, 1003, 1002, 1001, 1001};
constexpr int Reserve[] = {1001, 1001, 1004, 1004, 1005, 1101};
constexpr int TransportPlane = 102; // army type
// Place subtracts 1 from the column number, which centres a row only as long as there are three
// columns: -1, 0 and 1.
constexpr int Columns = 3;
constexpr float Gap = 22;       // between units
constexpr float FromCity = 90;  // to the reserve
constexpr float Beat = 70;      // of a patrol
constexpr int HitPoints = 100;  // times the weapon's factor
constexpr int Damage = 12;      // of a blow
constexpr float BlowEvery = 1;  // seconds
constexpr float WreckLasts = 5; // seconds

Vector2D operator+(const Vector2D& a, const Vector2D& b)
{
    return {a.x + b.x, a.y + b.y};
}
Vector2D operator-(const Vector2D& a, const Vector2D& b)
{
    return {a.x - b.x, a.y - b.y};
}
Vector2D operator*(const Vector2D& a, float factor)
{
    return {a.x * factor, a.y * factor};
}
float Length(const Vector2D& way)
{
    return std::hypot(way.x, way.y);
}
// To its edge: a city is large.
float Distance(const EnterAttr& from, const EnterAttr& to)
{
    // Only the radius of the target is taken off, so the result depends on the direction and is
    // negative inside the target.
    return Length(to.curpos - from.curpos) - to.objAttr.coliRadius;
}

bool Has(const EnterAttr& state, int32_t bit)
{
    // The state is a mask and the argument a bit number, not a mask. The shift binds tighter than
    // the &.
    return state.objAttr.curState.value >> bit & 1;
}

}

// The weapon table is kept by reference and must outlive the battlefield. With cities 1000 apart,
// the player's vanguard stands 300 from its own city and the enemy's 640 from the other, thus at
// 360: the fronts begin 60 apart.
Battlefield::Battlefield(int64_t player, const std::string& name, const Cities& cities,
                         const TCombatWeaponInfo& weapons)
    : playerId(player), playerName(name), weapons(weapons)
{
    const float distance = Length(cities.enemy - cities.own);
    front = cities.own + (cities.enemy - cities.own) * 0.3f;
    Place(player, cities.own, cities.enemy, 0.3f * distance, weapons);
    Place(Enemy, cities.enemy, cities.own, 0.64f * distance, weapons);
    Build(cities, weapons);
    Launch(cities, weapons);
}

void Battlefield::Place(int64_t owner, const Vector2D& city, const Vector2D& opposite, float vanguard,
                        const TCombatWeaponInfo& weapons)
{
    // A unit vector towards the other city, and the same turned by a right angle. The two cities
    // must not coincide, or this divides by zero.
    const Vector2D ahead = (opposite - city) * (1 / Length(opposite - city)), aside{ahead.y, -ahead.x};
    Add(owner, *weapons.Get(City), city);
    const auto form = [&](std::span<const int> troops, float distance) {
        for (size_t i = 0; i < troops.size(); ++i) {
            const float column = static_cast<float>(i % Columns) - 1, row = static_cast<float>(i / Columns);
            // Rows fill up from the front backwards. The sixth unit, i = 5, gets column 1 and row
            // 1: 22 to the side and 22 behind the first row.
            const Vector2D place = city + ahead * (distance - row * Gap) + aside * (column * Gap);
            Unit& unit = Add(owner, *weapons.Get(troops[i]), place);
            unit.state.orientation = ahead;
            // Only the enemy's vanguard patrols. Comparing floats for equality works here because
            // the very same value is handed through to the lambda.
            if (owner == Enemy && distance == vanguard) unit.beat = place + aside * Beat;
        }
    };
    form(Reserve, FromCity);
    form(Vanguard, vanguard);
}

// The returned reference holds only until the next unit is added or removed. For the same reason
// nothing may be added while a loop over the units is running.
Battlefield::Unit& Battlefield::Add(int64_t owner, const CombatWeaponInfo& weapon, const Vector2D& position)
{
    Unit& unit = units.emplace_back();
    // Instances count from 1 for each owner, and Place adds the city first, so it gets 1. The
    // counter doesn't go down when units die, so it gives no number twice.
    unit.state = {.id = {owner, ++made[owner]},
                  ._pName = owner == Enemy ? "Marshal Oduya" : playerName,
                  ._name = weapon._name,
                  .level = 1,
                  .curpos = position,
                  .curposOnRoad = false,
                  .lastUpdateTime = Time(),
                  .campId = owner == Enemy ? 2 : 1};
    const auto hitPoints = static_cast<int32_t>(HitPoints * weapon.hpFactor);
    unit.state.objAttr = {.speed = weapon.moveSpeed,
                          .range = weapon.attackRange,
                          .viewRadius = weapon.viewRadius,
                          .coliRadius = weapon.collisionRadius,
                          .awareRadius = weapon.awareRadius,
                          .weaType = weapon.id,
                          .orgType = weapon.armyType,
                          .curState = {.value = 1 << MapObjState::IDLE},
                          .curHp = hitPoints,
                          .maxHp = hitPoints,
                          .morale = weapon.morale};
    return unit;
}

const Battlefield::Unit* Battlefield::Find(const MapObjId& id) const
{
    // The pointer is good until the vector of units changes; keep the id for longer use.
    const auto found = std::ranges::find(units, id, [](const Unit& unit) { return unit.state.id; });
    return found == units.end() ? nullptr : &*found;
}

Battlefield::Unit* Battlefield::Get(const MapObjId& id)
{
    return const_cast<Unit*>(Find(id));
}

Battlefield::Unit* Battlefield::OwnUnit(const MapObjId& id)
{
    // The gate for the player's orders: unknown ids, units of others and whatever can't move yield
    // null, and the callers then silently do nothing.
    Unit* unit = Get(id);
    return unit && id.owner == playerId && unit->state.objAttr.speed > 0 ? unit : nullptr;
}

// A spiral, on which all have the same room.
Vector2D Battlefield::PlaceInCompany(const Vector2D& centre, size_t index)
{
    constexpr float goldenAngle = 2.4f;
    // The area grows with the square of the distance, so the root gives each index an equal share.
    // Index 0 is the centre itself, index 1 lies 22 away and index 4 lies 44 away.
    const float turn = static_cast<float>(index) * goldenAngle, distance = Gap * std::sqrt(static_cast<float>(index));
    return centre + Vector2D{distance * std::cos(turn), distance * std::sin(turn)};
}

void Battlefield::Order(const MapObjId& id, const ExecuteListBean& order, bool waits)
{
    Unit* unit = OwnUnit(id);
    if (!unit) return;
    // Any order ends a patrol for good, even one that waits.
    unit->beat.reset();
    if (!waits) unit->orders.clear();
    unit->orders.push_back(Share(order));
    // Clients draw the way of what waits.
    if (auto& way = unit->orders.back()->pathList; way.empty()) way = {order.despos};
    // A single entry means that nothing runs before it, so a waiting order to an idle unit starts
    // at once too. Otherwise Finish begins it when its turn comes.
    if (unit->orders.size() == 1) Begin(*unit);
    TellOrders(*unit);
}

void Battlefield::Begin(Unit& unit)
{
    // The queue must not be empty here.
    const ExecuteListBean& order = *unit.orders.front();
    const Unit* foe = Find(order.targetId);
    unit.target.reset();
    if (unit.work || unit.shelled) EndWork(unit);
    if (Has(unit.state, MapObjState::ATTACK)) Halt(unit);
    // For an attack only the target is set; the next Act leads to Fight, which finds the way.
    // Unarmed units, captures and targets that are gone or the player's own fall back to walking
    // the path.
    if (foe && foe->state.id.owner != playerId && unit.state.objAttr.range > 0 && order.eventType != CaptureOrder)
        unit.target = order.targetId;
    else
        SetOut(unit, order.pathList.empty() ? std::vector{order.despos} : order.pathList);
}

// Ends the front order and begins the next one. Without orders it merely halts the unit, as for a
// patrol that has won its fight.
void Battlefield::Finish(Unit& unit)
{
    unit.target.reset();
    Halt(unit);
    if (unit.orders.empty()) return;
    unit.orders.erase(unit.orders.begin());
    if (!unit.orders.empty()) Begin(unit);
    TellOrders(unit);
}

void Battlefield::Stop(const MapObjId& id)
{
    if (Unit* unit = OwnUnit(id)) {
        unit->beat.reset();
        if (unit->work || unit->shelled) EndWork(*unit);
        // With the waiting orders cut off first, Finish has nothing to begin and reports an empty
        // queue. The minimum keeps resize from adding null entries to an empty one.
        unit->orders.resize(std::min<size_t>(unit->orders.size(), 1));
        Finish(*unit);
    }
}

void Battlefield::DropOrder(const MapObjId& id, size_t index)
{
    Unit* unit = OwnUnit(id);
    if (!unit || index >= unit->orders.size()) return;
    // The front order is already under way, so erasing it isn't enough: the unit has to halt and
    // turn to the next.
    if (index == 0) return Finish(*unit);
    unit->orders.erase(unit->orders.begin() + static_cast<ptrdiff_t>(index));
    TellOrders(*unit);
}

void Battlefield::DropWaitingOrders(const MapObjId& id)
{
    Unit* unit = OwnUnit(id);
    if (!unit || unit->orders.empty()) return;
    unit->orders.resize(1);
    TellOrders(*unit);
}

void Battlefield::TellOrders(const Unit& unit)
{
    Tell<AddExecuteListRep>({.id = unit.state.id, .eventList = unit.orders});
}

void Battlefield::Pass(float seconds)
{
    // Blows count at once, so a unit killed by an earlier one in the vector no longer acts in this
    // step. The dead stay in place until the loop is over, since erasing them here would break the
    // references in use.
    for (Unit& unit : units)
        if (!Has(unit.state, MapObjState::DEAD)) Act(unit, seconds);
    Bury(seconds);
    HandOver();
    UpdateView();
}

// What is destroyed takes no part any more. Its wreck is still there for a while.
void Battlefield::Bury(float seconds)
{
    DelMapObject::Data gone;
    for (Wreck& wreck : wrecks)
        if ((wreck.left -= seconds) <= 0) gone.leaveList.push_back(wreck.id);
    // Old wrecks are counted down before new ones join, so a new wreck keeps its full time.
    std::erase_if(wrecks, [](const Wreck& wreck) { return wreck.left <= 0; });
    if (!gone.leaveList.empty()) Tell<DelMapObject>(gone);
    // The predicate also records the wreck, which works because it is applied exactly once to each
    // unit. Only the id is kept, for the later DelMapObject.
    std::erase_if(units, [this](const Unit& unit) {
        const bool isDead = Has(unit.state, MapObjState::DEAD);
        if (isDead) wrecks.push_back({unit.state.id, WreckLasts});
        return isDead;
    });
}

// The order of the checks is the order of precedence, and a unit does one thing per step: work,
// shelling, its target, then a search for foes, walking and patrol.
void Battlefield::Act(Unit& unit, float seconds)
{
    if (unit.work) return GoOnWorking(unit, seconds);
    if (unit.shelled) return GoOnShelling(unit, seconds);
    if (Has(unit.state, MapObjState::RUIN)) return;
    Unit* foe = unit.target ? Get(*unit.target) : nullptr;
    // If the target is gone but the front order names another, the unit only met it on the way and
    // Begin takes the order up again. Otherwise the order is done.
    if (foe && !Has(foe->state, MapObjState::DEAD)) return Fight(unit, *foe, seconds);
    // Whom it met on its way is dead; or whom it was sent to.
    if (unit.target)
        return !unit.orders.empty() && unit.orders[0]->targetId != *unit.target ? Begin(unit) : Finish(unit);
    const MapObjAttr& attributes = unit.state.objAttr;
    // Troops on the march pass by; patrols don't, nor does an attack.
    const bool attacks = !unit.orders.empty() && unit.orders[0]->eventType == AttackOrder;
    // What can't move looks only as far as it can shoot, since it couldn't approach. A foe found
    // now is fought from the next step on.
    if (!Has(unit.state, MapObjState::MOVE) || unit.beat || attacks)
        if (const Unit* near = NearestFoe(unit, attributes.speed > 0 ? attributes.awareRadius : attributes.range))
            unit.target = near->state.id;
    if (unit.target) return;
    if (Has(unit.state, MapObjState::MOVE)) return Walk(unit, seconds);
    // The two ends of the patrol change places: from A it leaves for B and remembers A. After a
    // fight on the way it turns back to A, and the place where it stands becomes the other end.
    if (unit.beat) SetOut(unit, {std::exchange(*unit.beat, unit.state.curpos)});
}

Battlefield::Unit* Battlefield::NearestFoe(const Unit& unit, float reach)
{
    if (unit.state.objAttr.range <= 0 || isAtPeace) return nullptr;
    Unit* nearest = nullptr;
    for (Unit& other : units) {
        const float distance = Distance(unit.state, other.state);
        if (other.state.id.owner == unit.state.id.owner || distance > reach) continue;
        if (Has(other.state, MapObjState::DEAD) || Has(other.state, MapObjState::RUIN)) continue;
        nearest = &other;
        // The reach shrinks to the nearest foe so far, so farther ones drop out by the same test.
        reach = distance;
    }
    return nearest;
}

void Battlefield::Walk(Unit& unit, float seconds)
{
    EnterAttr& state = unit.state;
    // The distance for this step may span several points. With 5 to go and points 3 and then 4
    // apart, the unit passes the first and ends 2 beyond it.
    float left = state.objAttr.speed * seconds;
    while (!state.destList.empty()) {
        const Vector2D way = state.destList.front() - state.curpos;
        const float length = Length(way);
        if (length > left) {
            state.orientation = way * (1 / length);
            state.curpos = state.curpos + state.orientation * left;
            return;
        }
        left -= length;
        state.curpos = state.destList.front();
        state.destList.erase(state.destList.begin());
    }
    // Taken before Finish, which erases it from the queue and may already begin the next one.
    const auto order = unit.orders.empty() ? nullptr : unit.orders.front();
    Finish(unit);
    if (order) Arrive(unit, *order);
}

void Battlefield::Fight(Unit& unit, Unit& foe, float seconds)
{
    const EnterAttr& state = unit.state;
    if (Distance(state, foe.state) > state.objAttr.range) {
        if (state.objAttr.speed <= 0) return unit.target.reset();
        // A new way is sent only when the foe has left the range around the old destination. With
        // a range of 50, a foe that moved 40 from there is still approached on the old way.
        const bool isComing = Has(state, MapObjState::MOVE) && !state.destList.empty() &&
                              Length(state.destList.back() - foe.state.curpos) < state.objAttr.range;
        if (!isComing) SetOut(unit, {foe.state.curpos});
        return Walk(unit, seconds);
    }
    if (!Has(state, MapObjState::ATTACK)) {
        // Halt has to come first, because it sets the state to IDLE and would wipe out ATTACK.
        if (Has(state, MapObjState::MOVE)) Halt(unit);
        SetState(unit, MapObjState::ATTACK);
        Tell<MapStartAttack>({.fightAttrObj = {state.id, state.curpos, foe.state.id, foe.state.curpos},
                              .time = state.lastUpdateTime,
                              .curState = state.objAttr.curState});
        unit.untilBlow = BlowEvery;
    }
    unit.untilBlow -= seconds;
    // In steps of 0.25 seconds the first blow falls in the fourth step, counting the one that
    // opened the attack.
    if (unit.untilBlow <= 0) Strike(unit, foe);
}

BattleMapObjInfo Battlefield::After(const EnterAttr& state)
{
    const MapObjAttr& attributes = state.objAttr;
    return {.curState = attributes.curState,
            .speed = attributes.speed,
            .curHp = attributes.curHp,
            .maxHp = attributes.maxHp};
}

void Battlefield::Hit(Unit& foe, int damage)
{
    // What can't move keeps at least 1 point. A unit with 100 points has 4 left after eight blows
    // of 12 and dies of the ninth.
    MapObjAttr& hit = foe.state.objAttr;
    // A city can't be destroyed.
    hit.curHp = std::max(hit.curHp - damage, hit.speed > 0 ? 0 : 1);
    foe.state.lastUpdateTime = Time();
    if (hit.curHp > 0) return;
    SetState(foe, MapObjState::DEAD);
    // This runs while the caller is still looping over the units, so the callback must not add or
    // remove any.
    if (onLoss) onLoss(foe.state);
}

void Battlefield::Strike(Unit& unit, Unit& foe)
{
    // Added and not reset, so that time overrun counts towards the next blow: -0.2 becomes 0.8.
    unit.untilBlow += BlowEvery;
    Hit(foe, Damage);
    unit.state.lastUpdateTime = foe.state.lastUpdateTime = Time();
    Tell<MapAttackResult>({.fightAttrObj = {unit.state.id, unit.state.curpos, foe.state.id, foe.state.curpos},
                           .attackerInfo = After(unit.state),
                           .defenderInfo = After(foe.state),
                           .time = unit.state.lastUpdateTime});
}

void Battlefield::Bombard(const Vector2D& centre, float radius, int damage)
{
    for (Unit& unit : units) {
        // Measured to the centre of the unit, unlike the range of a fight. Those killed stay among
        // the units until the next Pass buries them.
        if (unit.state.id.owner == playerId || Length(unit.state.curpos - centre) > radius) continue;
        Hit(unit, damage);
        Tell<NotifyChange>({.mapObj = unit.state});
    }
}

void Battlefield::Renew(const MapObjId& id)
{
    // Not OwnUnit, which would turn away a city because it doesn't move.
    Unit* unit = Get(id);
    if (!unit) return;
    unit->state.objAttr.curHp = unit->state.objAttr.maxHp;
    unit->state.lastUpdateTime = Time();
    Tell<NotifyChange>({.mapObj = unit->state});
}

void Battlefield::Drop(const CombatWeaponInfo& weapon, const Vector2D& place)
{
    // Nothing is sent here: the unit starts as not in view, so the next UpdateView announces it if
    // the player can see it.
    Add(playerId, weapon, place);
}

void Battlefield::SetOut(Unit& unit, std::vector<Vector2D> way)
{
    // Before the way is stored, since Halt clears the list of destinations.
    if (Has(unit.state, MapObjState::ATTACK)) Halt(unit);
    unit.state.destList = std::move(way);
    SetState(unit, MapObjState::MOVE);
    Tell<MoveBroadcast>({.id = unit.state.id, .curPos = unit.state.curpos, .toList = unit.state.destList});
}

void Battlefield::Halt(Unit& unit)
{
    // Remembered now because SetState overwrites it; it decides which message the client gets.
    const bool wasAttacking = Has(unit.state, MapObjState::ATTACK);
    unit.state.destList.clear();
    SetState(unit, MapObjState::IDLE);
    if (wasAttacking)
        Tell<NotifyChange>({.mapObj = unit.state});
    else
        Tell<MoveStopBroadcast>({.id = unit.state.id, .curpos = unit.state.curpos});
}

void Battlefield::SetState(Unit& unit, int32_t bit)
{
    int32_t& state = unit.state.objAttr.curState.value;
    // Replaces the whole mask, so states exclude each other, save for the extra bit of a moving
    // transport plane.
    state = 1 << bit;
    if (unit.state.objAttr.orgType == TransportPlane && bit == MapObjState::MOVE) state |= 1 << MapObjState::Supplying;
    unit.state.lastUpdateTime = Time();
}

void Battlefield::Show(std::weak_ptr<Peer> peer, const ViewParam& camera)
{
    player = std::move(peer);
    view = camera;
    // Forgetting what was seen makes UpdateView send everything in view again, which a new
    // connection needs.
    for (Unit& unit : units)
        unit.isInView = false;
    UpdateView();
    Tell<MoveToEnter>({.facilityShadows = Plans()});
}

void Battlefield::Look(const MapId& map, const ViewParam& camera, bool isFirst)
{
    view = camera;
    ChangeViewRes::Data news{.mapId = map, .view = view, .facilityShadows = Plans()};
    for (Unit& unit : units) {
        // On the first look nothing counts as seen before, so all units in view are sent and none
        // are reported as leaving.
        const bool was = std::exchange(unit.isInView, IsInView(unit)) && !isFirst;
        if (unit.isInView && !was) news.enterList.push_back(Share(unit.state));
        if (!unit.isInView && was) news.leaveList.push_back(unit.state.id);
    }
    Tell<ChangeViewRes>(news);
}

// Units that walk in and out of what the player sees.
void Battlefield::UpdateView()
{
    MoveToEnter::Data entering;
    MoveToLeave::Data leaving;
    for (Unit& unit : units) {
        const bool was = std::exchange(unit.isInView, IsInView(unit));
        if (unit.isInView && !was) entering.enterList.push_back(Share(unit.state));
        if (!unit.isInView && was) leaving.leaveList.push_back(unit.state.id);
    }
    // Unlike Look, which answers even without news, this runs at each step and keeps quiet when
    // nothing has changed.
    if (!entering.enterList.empty()) Tell<MoveToEnter>(entering);
    if (!leaving.leaveList.empty()) Tell<MoveToLeave>(leaving);
}

bool Battlefield::IsInView(const Unit& unit) const
{
    if (unit.isInside) return false;
    // The position alone counts, not the size of the unit; the edges belong to the view.
    const Vector2D from = unit.state.curpos - view.bottomLeft;
    return from.x >= 0 && from.y >= 0 && from.x <= view.viewSize.x && from.y <= view.viewSize.y;
}

// Each change is newer than the last: clients pass over others.
int64_t Battlefield::Time()
{
    // Rises even if the clock stands still or goes back: after 500, another 500 becomes 501.
    return lastTime = std::max(lastTime + 1, Now());
}

}
