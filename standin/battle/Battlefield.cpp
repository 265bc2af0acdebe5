/*
 * Runs the field of one battle: who has joined, what units stand there and what each does as time
 * passes. Settle gives a side a city and troops, Order queues what a player wants, and Pass moves
 * everything on: Act picks one thing for each living unit, Bury clears the dead, and UpdateView
 * tells sides what came into or left their view. Orders, targets and states belong together:
 * Begin, Finish, Halt and SetState change them in a fixed order. The seenBy set of a unit records
 * which sides know of it, so clearing it makes the unit appear anew.
 */
#include "standin/battle/Battlefield.h"

#include "protocol/messages/client/attack.h"
#include "protocol/messages/client/change.h"
#include "protocol/messages/client/move.h"
#include "protocol/messages/client/territory.h"
#include "protocol/messages/client/view.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/facilities.h"
#include "standin/world/Now.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <tuple>

namespace standin {

using namespace qv;
using qvio::Share;

namespace {

// Army rows are filled from the front, three to a row, so the first three stand foremost. For the
// enemy's Outposts that leaves 1001 and 1001 in the second row, and these are the ones that
// patrol.
constexpr int Vanguard[] = {1002, 1003, 1003, 1003, 1001, 1001}, Reserve[] = {1001, 1001, 1004, 1004, 1005, 1101};
// Whoever brings his troops together wins.
constexpr int Outposts[] = {1003, 1002, 1001, 1001, 1001}, Guards[] = {1003, 1001, 1001, 1004, 1005};
constexpr int TransportPlane = 102;                          // army type
// Above 0, as AreFoes and AreaOf take an alliance into account only then.
constexpr int64_t IronCircle = (int64_t{2} << 60) + 1000000; // an alliance
constexpr float OldWalls = 0.4f;                             // left of his city's: one army is enough
constexpr int Columns = 3;
constexpr float Gap = 22;       // between units
constexpr float InSight = 56;   // of the scout car in a vanguard, and too far to shoot
constexpr float FromCity = 90;  // to the reserve
constexpr float Beat = 70;      // of a patrol
constexpr float InCall = 60;    // of a comrade who is hit
constexpr float InArmy = 200;   // of another who is sent against the same foe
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
    // Only the radius of `to` counts, so the two arguments can't be swapped. From inside that
    // radius the result is negative, which still passes as near enough.
    return Length(to.curpos - from.curpos) - to.objAttr.coliRadius;
}

}

float Distance(const Vector2D& one, const Vector2D& other)
{
    return Length(one - other);
}

bool Battlefield::IsOfLand(const EnterAttr& unit)
{
    // The hundreds of the army type tell the element: 0 to 99 are on land, 200 to 299 are ships.
    // The transport plane, 102, gives 1 and is neither.
    return unit.objAttr.orgType / 100 == 0;
}

bool Battlefield::IsShip(const EnterAttr& unit)
{
    return unit.objAttr.orgType / 100 == 2;
}

bool Battlefield::Has(const EnterAttr& object, int32_t state)
{
    // States are numbers of bits, not masks. The shift binds tighter than the &, so this reads one
    // bit.
    return object.objAttr.curState.value >> state & 1;
}

static void NameAfter(const Battlefield::Ground::Territory& land, Battlefield::Unit& city)
{
    if (!land.name.empty()) city.state._name = land.name;
}

Battlefield::Battlefield(Ground land, const TCombatWeaponInfo& weapons) : ground(std::move(land)), weapons(weapons)
{
    // Alliance, name and badge must be set before Settle, because Add copies them into each unit
    // that it makes.
    Side& enemy = Join(Enemy, "Marshal Oduya");
    enemy.alliance = IronCircle;
    enemy.allianceName = "Iron Circle";
    enemy.badge = "gang_Badge_1008";
    const auto areas = Areas();
    // Areas are sorted by number, so the enemy takes the highest one. Where there are none,
    // FindFreeCity finds nothing and Settle leaves him without a city.
    Settle(enemy, areas.empty() ? 0 : areas.rbegin()->first);
    for (const Ground::Territory& each : ground.territories)
        if (each.isCity && each.area == 0)
            NameAfter(each, Add(Join(Raiders, "Raiders"), *weapons.Get(City), each.place));
    AbandonVillages();
}

// On all other land they lie in ruins, for whoever comes first.
void Battlefield::AbandonVillages()
{
    for (const Ground::Territory& each : ground.territories) {
        if (each.isCity || !weapons.Get(Works)) continue;
        Unit& village = Add(Join(Raiders, "Raiders"), *weapons.Get(Works), each.place);
        // One hit point is what Hit leaves to a building in ruins. As a ruin it can't be attacked,
        // and Act passes over it.
        village.state.objAttr.curHp = 1;
        SetState(village, MapObjState::RUIN);
    }
}

Battlefield::Side& Battlefield::Join(int64_t id, const std::string& name)
{
    // Whoever is there already is given back as he is, and the new name is ignored. So the raiders
    // can join again for each place they get and still be one side.
    return sides.try_emplace(id, Side{id, name}).first->second;
}

// --- Cities

bool Battlefield::IsCentre(int32_t weapon)
{
    return weapon == City || weapon == GangCity || weapon == Wonder || weapon == Stronghold;
}

const Battlefield::Unit* Battlefield::CityAt(const Ground::Territory& territory) const
{
    const auto found = std::ranges::find_if(units, [&](const Unit& unit) {
        // A centre belongs to a territory by where it stands, within 1 of its place; nothing else
        // links the two.
        return IsCentre(unit.state.objAttr.weaType) && Length(unit.state.curpos - territory.place) < 1;
    });
    return found == units.end() ? nullptr : &*found;
}

std::map<int32_t, std::pair<int32_t, int32_t>> Battlefield::Areas() const
{
    std::map<int32_t, std::pair<int32_t, int32_t>> areas;
    for (const Ground::Territory& each : ground.territories)
        if (each.isCity && each.area != 0) {
            // First all cities of the area, then those still free: with three cities, one of them
            // settled, the pair is {3, 2}.
            areas[each.area].first++;
            areas[each.area].second += !CityAt(each);
        }
    return areas;
}

const Battlefield::Ground::Territory* Battlefield::FindFreeCity(int32_t area) const
{
    for (const Ground::Territory& each : ground.territories)
        if (each.isCity && each.area != 0 && (area == 0 || each.area == area) && !CityAt(each)) return &each;
    return nullptr;
}

bool Battlefield::Settle(Side& side, int32_t area)
{
    const Ground::Territory* free = FindFreeCity(area);
    // A side settles once: after that its area isn't 0, and a second call changes nothing.
    if (!free || side.area != 0) return false;
    // Before Place, since Add writes the side's area into its units and RelationOf compares areas.
    side.area = free->area;
    side.home = side.front = free->place;
    // The nearest city of another area is what its troops look at.
    const Ground::Territory* opposite = nullptr;
    for (const Ground::Territory& each : ground.territories)
        if (each.isCity && each.area != side.area && each.area != 0 &&
            (!opposite || Length(each.place - side.home) < Length(opposite->place - side.home)))
            opposite = &each;
    // Without another area the troops look along y. The point must differ from home, because Place
    // divides by the distance between them.
    const Vector2D ahead = opposite ? opposite->place : side.home + Vector2D{0, 1000};
    Place(side, ahead);
    NameAfter(*free, *Get(side.city));
    Build(side, ahead);
    Launch(side, ahead);
    // Only now, as ownership is worked out from the cities that stand on the field.
    UpdateOwners();
    return true;
}

void Battlefield::Place(Side& side, const Vector2D& opposite)
{
    const bool isEnemy = side.id == Enemy;
    const float distance = Length(opposite - side.home);
    // `ahead` has length 1 and `aside` is the same turned by a right angle, so places can be given
    // as so far forward and so far sideways.
    const Vector2D ahead = (opposite - side.home) * (1 / distance), aside{ahead.y, -ahead.x};
    // With cities 1000 apart that face each other, a player's vanguard stands 300 from home and
    // the enemy's 0.7 * 1000 - 56 = 644 from his. That leaves 56 between them, which is InSight.
    float vanguard = isEnemy ? 0.7f * distance - InSight : 0.3f * distance;
    // Falls back one Gap at a time while the ground is rough, until 90 + 3 * 22 = 156 or less is
    // reached. The last step starts above 156 and so ends above 134, still ahead of the reserve's
    // front row at 90.
    while (vanguard > FromCity + 3 * Gap && ground.IsRough(side.home + ahead * vanguard))
        vanguard -= Gap;
    side.front = side.home + ahead * vanguard;
    Unit& city = Add(side, *weapons.Get(City), side.home);
    side.city = city.state.id;
    if (isEnemy)
        city.state.objAttr.curHp = static_cast<int32_t>(static_cast<float>(city.state.objAttr.maxHp) * OldWalls);
    const auto form = [&](std::span<const int> troops, float distance, bool patrols) {
        for (size_t i = 0; i < troops.size(); ++i) {
            // Columns run from -1 to 1 around the middle, rows count backwards. The unit with i =
            // 4 gets column 0 and row 1: straight behind the foremost in the middle, by 22.
            const float column = static_cast<float>(i % Columns) - 1, row = static_cast<float>(i / Columns);
            const Vector2D place = side.home + ahead * (distance - row * Gap) + aside * (column * Gap);
            Unit& unit = Add(side, *weapons.Get(troops[i]), place);
            unit.state.orientation = ahead;
            // The other end of its beat; Act swaps it with the unit's place on each turn. The
            // front row stays where it is.
            if (patrols && row > 0) unit.beat = place + aside * Beat;
        }
    };
    form(isEnemy ? std::span<const int>(Guards) : Reserve, FromCity, false);
    form(isEnemy ? std::span<const int>(Outposts) : Vanguard, vanguard, isEnemy);
}

int32_t Battlefield::AreaOf(int64_t alliance) const
{
    // The area of the first member found that has settled. 0 means that none has, or that there is
    // no alliance.
    for (const auto& [id, side] : sides)
        if (alliance > 0 && side.alliance == alliance && side.area != 0) return side.area;
    return 0;
}

const Battlefield::Unit* Battlefield::Citadel() const
{
    for (const Ground::Territory& each : ground.territories)
        if (each.isCity && each.area == 0) return CityAt(each);
    return nullptr;
}

// Whoever has the nearest city of the same area owns the land around.
qvio::Map<int32_t, int64_t> Battlefield::Owners() const
{
    qvio::Map<int32_t, int64_t> all;
    for (const Ground::Territory& land : ground.territories) {
        float least = std::numeric_limits<float>::max();
        all[land.id] = 0;
        for (const Ground::Territory& each : ground.territories) {
            const float distance = Length(each.place - land.place);
            // Looks for a centre only where it could be nearer than the best so far. At equal
            // distance the earlier territory keeps the land, and land without any centre in its
            // area stays with owner 0.
            const Unit* city = each.area == land.area && distance < least ? CityAt(each) : nullptr;
            if (!city) continue;
            least = distance;
            all[land.id] = city->state.id.owner;
        }
    }
    return all;
}

void Battlefield::UpdateOwners()
{
    // Keeps the old owners to compare with. Land that had no entry before isn't told of, nor is a
    // change to an owner who has no side.
    const auto before = std::exchange(owners, Owners());
    for (const auto& [id, owner] : owners) {
        const int64_t* old = before.Get(id);
        const auto side = sides.find(owner);
        if (old && *old != owner && side != sides.end())
            Tell<TerritoryChanged>({.id = id,
                                    .oldOwnerId = *old,
                                    .newOwnerId = owner,
                                    .newOwnerGangId = side->second.alliance,
                                    .newOwnerCampId = side->second.area});
    }
    for (auto& [id, side] : sides)
        if (attacksNeighbours && !side.player.expired()) Look(side, {}, ViewParam(side.view), false);
}

Vector2D Battlefield::Front(const Side& side) const
{
    if (side.area != 0 || ground.territories.empty()) return side.front;
    return ground.territories.front().place;
}

// --- Units

bool Battlefield::AreFoes(int64_t one, int64_t other) const
{
    const auto a = sides.find(one), b = sides.find(other);
    // The first rule that applies decides: an unknown side is nobody's foe, members of one
    // alliance aren't foes, then a pact between the alliances counts, and only without one what
    // holds between the two sides.
    if (a == sides.end() || b == sides.end()) return false;
    if (a->second.alliance > 0 && a->second.alliance == b->second.alliance) return false;
    if (const int32_t pact = PactOf(a->second.alliance, b->second.alliance)) return pact == RelationType::Hostile;
    return RelationOf(a->second, b->second) == RelationType::Hostile;
}

void Battlefield::Enlist(Side& side, int64_t alliance, const std::string& name, const std::string& badge)
{
    side.alliance = alliance;
    side.allianceName = name;
    side.badge = badge;
    // Units carry their own copy of the alliance, so those already on the field must be changed
    // too; later ones get it from the side in Add.
    for (Unit& unit : units)
        if (unit.state.id.owner == side.id) {
            unit.state.gangId = alliance;
            unit.state._gangName = name;
            unit.state._gangIcon = badge;
        }
    Tell<NotifyRoleGangChange>({.roleId = side.id, .gangId = alliance, ._gangName = name, ._gangIcon = badge});
}

int32_t Battlefield::PactOf(int64_t one, int64_t other) const
{
    // The smaller id comes first, here as in Agree, so a pact is found whichever side asks. 0
    // stands for no pact.
    const auto found = pacts.find(std::minmax(one, other));
    return found == pacts.end() ? 0 : found->second;
}

void Battlefield::Agree(int64_t one, int64_t other, int32_t relation)
{
    pacts[std::minmax(one, other)] = relation;
}

int32_t Battlefield::RelationOf(const Side& one, const Side& other) const
{
    const auto found = relations.find(std::minmax(one.id, other.id));
    if (found != relations.end()) return found->second;
    // Without an agreement the areas decide: different ones are hostile, the same one is allied,
    // and two sides that both have no area are neutral. So a side without land is hostile to all
    // who have settled.
    if (one.area != other.area) return RelationType::Hostile;
    return one.area == 0 ? RelationType::Neutrality : RelationType::Alliance;
}

Battlefield::Unit& Battlefield::Add(Side& side, const CombatWeaponInfo& weapon, const Vector2D& position)
{
    Unit& unit = units.emplace_back();
    // Numbers count up within a side and aren't used again, so the id of a wreck can't mean a new
    // unit. Nobody is told here: no side is in seenBy yet, and the next UpdateView shows the unit
    // to those who look there.
    unit.state = {.id = {side.id, ++side.made},
                  ._pName = side.name,
                  ._name = weapon._name,
                  .gangId = side.alliance,
                  ._gangName = side.allianceName,
                  ._gangIcon = side.badge,
                  .level = 1,
                  .curpos = position,
                  .curposOnRoad = false,
                  .lastUpdateTime = Time(),
                  .campId = side.area};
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
    std::tie(unit.state.skinId, unit.state.showSkinId) = side.skins[weapon.id];
    return unit;
}

// Whoever sees them sees them anew.
void Battlefield::Dress(Side& side, int32_t weapon, int32_t effect, int32_t look)
{
    // Remembered for units still to be made. Those on the field leave the clients' view now and
    // enter with the new look at the next UpdateView; units that already look so are skipped and
    // don't vanish for nothing.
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
    if (!changed.leaveList.empty()) Tell<MoveToLeave>(changed);
}

const Battlefield::Unit* Battlefield::Find(const MapObjId& id) const
{
    const auto found = std::ranges::find(units, id, [](const Unit& unit) { return unit.state.id; });
    return found == units.end() ? nullptr : &*found;
}

Battlefield::Unit* Battlefield::Get(const MapObjId& id)
{
    // The cast takes away only the const that Find has added: Get isn't const itself, so neither
    // are its units.
    return const_cast<Unit*>(Find(id));
}

Battlefield::Unit* Battlefield::OwnUnit(const Side& side, const MapObjId& id)
{
    Unit* unit = Get(id);
    // Null for the units of others and for whatever can't move, so orders of players to buildings
    // end here.
    return unit && id.owner == side.id && unit->state.objAttr.speed > 0 ? unit : nullptr;
}

// A spiral, on which all have the same room.
Vector2D Battlefield::PlaceInCompany(const Vector2D& centre, size_t index)
{
    constexpr float goldenAngle = 2.4f;
    // Index 0 is the centre itself; 1 is 22 away, 4 is 44 and 9 is 66. The square root keeps the
    // room for each the same as the circle grows.
    const float turn = static_cast<float>(index) * goldenAngle, distance = Gap * std::sqrt(static_cast<float>(index));
    return centre + Vector2D{distance * std::cos(turn), distance * std::sin(turn)};
}

void Battlefield::Order(Side& side, const MapObjId& id, const ExecuteListBean& order, bool waits)
{
    Unit* unit = OwnUnit(side, id);
    if (!unit) return;
    // An order of the player ends a patrol and the following of a leader, even when it has to wait
    // its turn.
    unit->beat.reset();
    unit->leader.reset();
    if (!waits) unit->orders.clear();
    unit->orders.push_back(Share(order));
    // Clients draw the way of what waits.
    if (auto& way = unit->orders.back()->pathList; way.empty()) way = {order.despos};
    // One order means that nothing ran before it or that the others were just cleared. Otherwise
    // Finish begins it when its turn comes.
    if (unit->orders.size() == 1) Begin(*unit);
    TellOrders(*unit);
}

void Battlefield::Begin(Unit& unit)
{
    // Needs at least one order. Whatever the unit did before must be ended before it starts on
    // this one.
    const ExecuteListBean& order = *unit.orders.front();
    const Unit* foe = Find(order.targetId);
    unit.target.reset();
    // Trucks and engineers of an army that attacks stay where they are.
    if (foe && order.eventType == AttackOrder && unit.state.objAttr.range <= 0) return Finish(unit);
    if (unit.house) SendOut(unit.state.id);
    if (unit.work || unit.shelled) EndWork(unit);
    if (Has(unit.state, MapObjState::ATTACK)) Halt(unit);
    // Its own speed again, as KeepTogether may have slowed it for the last attack.
    SetSpeed(unit, weapons.Get(unit.state.objAttr.weaType)->moveSpeed);
    // Goes for the foe directly, and Fight finds the way. If one condition fails, say because the
    // foe is gone or a ship can't get near, the unit just marches along the order's path.
    if (foe && AreFoes(unit.state.id.owner, foe->state.id.owner) && unit.state.objAttr.range > 0 &&
        order.eventType != CaptureOrder && MayAttack(unit.state.id.owner, *foe) && CanReach(unit, *foe))
        unit.target = order.targetId;
    else
        SetOut(unit, order.pathList.empty() ? std::vector{order.despos} : order.pathList);
    if (unit.target && order.eventType == AttackOrder) KeepTogether(unit);
}

// Whoever came first would fall alone: all go as fast as the slowest. Aircraft and ships don't wait for soldiers.
void Battlefield::KeepTogether(const Unit& unit)
{
    std::vector<Unit*> army;
    for (Unit& each : units)
        if (each.target == unit.target && each.state.id.owner == unit.state.id.owner && !each.orders.empty() &&
            each.state.objAttr.orgType / 100 == unit.state.objAttr.orgType / 100 &&
            Distance(each.state, unit.state) < InArmy)
            army.push_back(&each);
    // Runs again for each unit that begins the attack, so one with speed 5 that joins others going
    // at 3 drops to 3, and a slower one slows those before it. This lasts until Begin or Finish
    // gives a unit its own speed back.
    float slowest = unit.state.objAttr.speed;
    for (const Unit* each : army)
        slowest = std::min(slowest, each->state.objAttr.speed);
    for (Unit* each : army)
        SetSpeed(*each, slowest);
}

void Battlefield::SetSpeed(Unit& unit, float speed)
{
    if (std::exchange(unit.state.objAttr.speed, speed) == speed) return;
    unit.state.lastUpdateTime = Time();
    Tell<NotifyChange>({.mapObj = unit.state});
}

void Battlefield::Finish(Unit& unit)
{
    unit.target.reset();
    Halt(unit);
    // A patrol or a unit that chose its foe itself has no order to take off; it just halts.
    if (unit.orders.empty()) return;
    unit.orders.erase(unit.orders.begin());
    if (!unit.orders.empty())
        Begin(unit);
    else
        SetSpeed(unit, weapons.Get(unit.state.objAttr.weaType)->moveSpeed);
    TellOrders(unit);
}

void Battlefield::Stop(Side& side, const MapObjId& id)
{
    if (Unit* unit = OwnUnit(side, id)) {
        unit->beat.reset();
        unit->leader.reset();
        if (unit->work || unit->shelled) EndWork(*unit);
        // Leaves at most the order that is being carried out. Finish takes that one off too and
        // finds none to begin.
        unit->orders.resize(std::min<size_t>(unit->orders.size(), 1));
        Finish(*unit);
    }
}

void Battlefield::DropOrder(Side& side, const MapObjId& id, size_t index)
{
    Unit* unit = OwnUnit(side, id);
    if (!unit || index >= unit->orders.size()) return;
    // The first order is under way, so it must be ended properly and the next one begun; the
    // others can simply be taken out.
    if (index == 0) return Finish(*unit);
    unit->orders.erase(unit->orders.begin() + static_cast<ptrdiff_t>(index));
    TellOrders(*unit);
}

// Not the one that it carries out.
void Battlefield::DropLastOrder(Side& side, const MapObjId& id)
{
    Unit* unit = OwnUnit(side, id);
    if (!unit || unit->orders.size() < 2) return;
    unit->orders.pop_back();
    TellOrders(*unit);
}

void Battlefield::TellOrders(const Unit& unit)
{
    TellOne<AddExecuteListRep>(sides.at(unit.state.id.owner), {.id = unit.state.id, .eventList = unit.orders});
}

void Battlefield::Pass(float seconds)
{
    // Nothing is taken out of `units` while they act: Hit only marks the dead, and Bury removes
    // them afterwards. So a foe that falls in this loop is still there for those who come later in
    // it.
    for (Unit& unit : units)
        if (!Has(unit.state, MapObjState::DEAD)) Act(unit, seconds);
    Bury(seconds);
    HandOver();
    for (auto& [id, side] : sides)
        UpdateView(side);
}

// What is destroyed takes no part any more. Its wreck is still there for a while.
void Battlefield::Bury(float seconds)
{
    DelMapObject::Data gone;
    // Old wrecks are counted down before new ones are added, so a new one lasts its full 5
    // seconds.
    for (Wreck& wreck : wrecks)
        if ((wreck.left -= seconds) <= 0) gone.leaveList.push_back(wreck.id);
    std::erase_if(wrecks, [](const Wreck& wreck) { return wreck.left <= 0; });
    if (!gone.leaveList.empty()) Tell<DelMapObject>(gone);
    // The unit goes without a message to all; clients keep it until its wreck has run out and
    // DelMapObject names it.
    std::erase_if(units, [this](const Unit& unit) {
        const bool isDead = Has(unit.state, MapObjState::DEAD);
        if (isDead) {
            wrecks.push_back({unit.state.id, WreckLasts});
            TellOfFacility(unit);
        }
        return isDead;
    });
}

void Battlefield::TellOfFacility(const Unit& unit) const
{
    const auto owner = sides.find(unit.state.id.owner);
    if (owner == sides.end() || weapons.Get(unit.state.objAttr.weaType)->armyType < FirstFacility) return;
    if (Has(unit.state, MapObjState::DEAD))
        TellOne<DelFacility>(owner->second, {.id = unit.state.id});
    else
        TellOne<RequestRes>(owner->second, {.reqType = FacilityListInfoRes::PROTOCOL_TYPE});
}

void Battlefield::Act(Unit& unit, float seconds)
{
    // One thing at a time, in this order: work, shelling, a foe it has, a foe nearby, the march,
    // the patrol, the leader. The shield alone is counted down besides, even for a city in ruins.
    if (!unit.state.objAttr.nbuffs.empty()) CountDownShield(unit);
    if (unit.work) return GoOnWorking(unit, seconds);
    if (unit.shelled) return GoOnShelling(unit, seconds);
    if (Has(unit.state, MapObjState::RUIN) || unit.house) return;
    Unit* foe = unit.target ? Get(*unit.target) : nullptr;
    if (foe && CanBeHit(*foe)) return Fight(unit, DefenderOf(*foe, unit), seconds);
    // Whom it met on its way is dead; or whom it was sent to.
    if (unit.target)
        return !unit.orders.empty() && unit.orders[0]->targetId != *unit.target ? Begin(unit) : Finish(unit);
    const MapObjAttr& attributes = unit.state.objAttr;
    // Troops on the march pass by; patrols don't, nor does an attack.
    const bool attacks = !unit.orders.empty() && unit.orders[0]->eventType == AttackOrder;
    if (!Has(unit.state, MapObjState::MOVE) || unit.beat || attacks)
        if (const Unit* near = NearestFoe(unit, attributes.speed > 0 ? attributes.awareRadius : attributes.range))
            unit.target = near->state.id;
    if (unit.target) return;
    if (Has(unit.state, MapObjState::MOVE)) return Walk(unit, seconds);
    // Sets out for the other end and remembers this one, so it goes to and fro. It starts out only
    // when it stands, after the last way or a fight has ended.
    if (unit.beat) SetOut(unit, {std::exchange(*unit.beat, unit.state.curpos)});
    if (unit.leader) KeepUp(unit);
}

void Battlefield::Follow(Side& side, const MapObjId& id, const MapObjId& leader)
{
    Unit* unit = OwnUnit(side, id);
    if (!unit) return;
    // Stop clears the leader, so the new one must be set after it.
    Stop(side, id);
    unit->leader = leader;
}

void Battlefield::KeepUp(Unit& unit)
{
    const Unit* leader = Find(*unit.leader);
    if (!leader) return unit.leader.reset();
    // One of the places 1 to 3, never the leader's own at 0: number 7 gives 1 + 7 % 3 = 2, about
    // 31 away. The follower moves only when more than a Gap from its place, not for every small
    // step.
    const Vector2D place = PlaceInCompany(leader->state.curpos, 1 + static_cast<size_t>(unit.state.id.instance) % 3);
    if (Length(place - unit.state.curpos) > Gap) SetOut(unit, {place});
}

// Who attacks a building first deals with the troops that he sees around it.
Battlefield::Unit& Battlefield::DefenderOf(Unit& foe, Unit& attacker)
{
    if (foe.state.objAttr.speed > 0 || attacker.state.objAttr.speed <= 0) return foe;
    Unit* defender = NearestFoe(attacker, attacker.state.objAttr.awareRadius, true);
    if (!defender) return foe;
    // Ends the attack on the building, so that Fight announces the new one. The order still names
    // the building, and when the defender is dead Act returns to it through Begin.
    if (Has(attacker.state, MapObjState::ATTACK)) Halt(attacker);
    attacker.target = defender->state.id;
    return *defender;
}

Battlefield::Unit* Battlefield::NearestFoe(const Unit& unit, float reach, bool isTroop)
{
    if (unit.state.objAttr.range <= 0) return nullptr;
    Unit* nearest = nullptr;
    for (Unit& other : units) {
        if (isTroop && other.state.objAttr.speed <= 0) continue;
        const float distance = Distance(unit.state, other.state);
        if (distance > reach || !AreFoes(unit.state.id.owner, other.state.id.owner) || !CanBeHit(other)) continue;
        if (!MayAttack(unit.state.id.owner, other) || !CanReach(unit, other)) continue;
        nearest = &other;
        // The reach shrinks to the best distance so far, so whoever passes the checks is nearer
        // than the last or as near. Of two at the same distance the later one is taken.
        reach = distance;
    }
    return nearest;
}

// Ships stay on the water.
bool Battlefield::CanReach(const Unit& unit, const Unit& foe) const
{
    if (!IsShip(unit.state)) return true;
    const Vector2D nearest = ground.WaterAt(foe.state.curpos);
    // From the water nearest to the foe's middle, the foe's edge must be within range.
    return Length(nearest - foe.state.curpos) - foe.state.objAttr.coliRadius < unit.state.objAttr.range;
}

bool Battlefield::CanBeHit(const Unit& unit) const
{
    // Any buff keeps a unit from being attacked, not just the shield's.
    return unit.state.objAttr.nbuffs.empty() && !unit.house && !Has(unit.state, MapObjState::DEAD) &&
           !Has(unit.state, MapObjState::RUIN);
}

// --- Shields

constexpr int32_t Protected = 4; // a buff

void Battlefield::Shield(Side& side, int64_t seconds)
{
    // In milliseconds, as Now counts. A new shield replaces the end of the old one and adds
    // nothing to it.
    side.shieldEnd = Now() + seconds * 1000;
    for (Unit& unit : units) {
        if (unit.state.id.owner != side.id || unit.state.objAttr.weaType != City) continue;
        unit.state.objAttr.nbuffs = {Share(PNBuff{.buffId = Protected, .lifetime = seconds})};
        unit.state.lastUpdateTime = Time();
        Tell<NotifyChange>({.mapObj = unit.state});
    }
}

int64_t Battlefield::ShieldLeft(const Side& side)
{
    // Whole seconds, rounded down: 1999 ms give 1 and 999 give 0. CountDownShield takes the shield
    // off as soon as this is 0.
    return std::max<int64_t>(0, side.shieldEnd - Now()) / 1000;
}

// Whoever comes later hears what is left.
void Battlefield::CountDownShield(Unit& city)
{
    const int64_t left = ShieldLeft(sides.at(city.state.id.owner));
    // Runs at every pass and tells nobody; clients hear of it only when the shield is gone.
    city.state.objAttr.nbuffs = {Share(PNBuff{.buffId = Protected, .lifetime = left})};
    if (left > 0) return;
    city.state.objAttr.nbuffs.clear();
    city.state.lastUpdateTime = Time();
    Tell<NotifyChange>({.mapObj = city.state});
}

void Battlefield::Walk(Unit& unit, float seconds)
{
    EnterAttr& state = unit.state;
    // How far it gets in this step, which may lead past several points: with 5 to go and the next
    // point 3 away, 2 are left for the way after it.
    float left = state.objAttr.speed * seconds;
    while (!state.destList.empty()) {
        const Vector2D way = state.destList.front() - state.curpos;
        const float length = Length(way);
        // Only a length above what is left gets here, so it isn't 0 and the division works even
        // when the unit already stands on the point.
        if (length > left) {
            state.orientation = way * (1 / length);
            state.curpos = state.curpos + state.orientation * left;
            return;
        }
        left -= length;
        state.curpos = state.destList.front();
        state.destList.erase(state.destList.begin());
    }
    // Kept before Finish takes it off the list, as Arrive needs it. By then Finish may already
    // have begun the next order.
    const auto order = unit.orders.empty() ? nullptr : unit.orders.front();
    Finish(unit);
    if (order) Arrive(unit, *order);
}

// Whoever comes from the same side spreads out before the foe.
static Vector2D PlaceBefore(const EnterAttr& foe, const EnterAttr& attacker)
{
    constexpr int Places = 7;
    constexpr float Between = 0.35f, Near = 0.8f; // radians; of the range
    const Vector2D way = attacker.curpos - foe.curpos;
    // Numbers give -3 to 3 steps of 0.35, about 60 degrees to each side: number 9 gives 9 % 7 - 3
    // = -1, so -0.35.
    const float turn = (static_cast<float>(attacker.id.instance % Places) - Places / 2) * Between;
    const Vector2D turned{way.x * std::cos(turn) - way.y * std::sin(turn),
                          way.x * std::sin(turn) + way.y * std::cos(turn)};
    // The turn keeps the length, so dividing by it gives a direction. Fight asks only from beyond
    // the range, so the length isn't 0. At 0.8 of the range the foe comes within reach before the
    // way ends; a way walked to its end would make Walk finish the unit and drop its target.
    return foe.curpos + turned * (attacker.objAttr.range * Near / Length(way));
}

void Battlefield::Fight(Unit& unit, Unit& foe, float seconds)
{
    const EnterAttr& state = unit.state;
    if (Distance(state, foe.state) > state.objAttr.range) {
        if (state.objAttr.speed <= 0) return unit.target.reset();
        // The way still leads to where the foe can be hit, so it is kept although the foe has
        // moved a little. Otherwise a new way would be sent to clients at every pass.
        const bool isComing = Has(state, MapObjState::MOVE) && !state.destList.empty() &&
                              Length(state.destList.back() - foe.state.curpos) < state.objAttr.range;
        if (!isComing) SetOut(unit, {IsShip(state) ? foe.state.curpos : PlaceBefore(foe.state, state)});
        return Walk(unit, seconds);
    }
    if (!Has(state, MapObjState::ATTACK)) {
        if (Has(state, MapObjState::MOVE)) Halt(unit);
        SetState(unit, MapObjState::ATTACK);
        Tell<MapStartAttack>({.fightAttrObj = {state.id, state.curpos, foe.state.id, foe.state.curpos},
                              .time = state.lastUpdateTime,
                              .curState = state.objAttr.curState});
        // The first blow falls a full second after the attack begins, and again after each new
        // start.
        unit.untilBlow = BlowEvery;
    }
    unit.untilBlow -= seconds;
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
    MapObjAttr& hit = foe.state.objAttr;
    const bool leavesRuins = LeavesRuins(foe.state);
    // With 10 hit points and a blow of 12, a tank drops to 0 and is dead, while a city stops at 1
    // and becomes a ruin. Callers must tell clients of the change, as Hit doesn't.
    hit.curHp = std::max(hit.curHp - damage, leavesRuins ? 1 : 0);
    foe.state.lastUpdateTime = Time();
    if (hit.curHp > (leavesRuins ? 1 : 0) || Has(foe.state, MapObjState::RUIN)) return;
    if (foe.work) EndWork(foe);
    SetState(foe, leavesRuins ? MapObjState::RUIN : MapObjState::DEAD);
    // A city in ruins doesn't count as lost here; onLoss hears only of what is destroyed.
    if (!leavesRuins && onLoss) onLoss(foe.state);
}

// Until somebody rebuilds a building, or takes the city. What engineers have built is gone.
bool Battlefield::LeavesRuins(const EnterAttr& object)
{
    return object.objAttr.speed <= 0 && object.objAttr.orgType < FirstFacility;
}

// Troops beside it that have nothing to do help.
void Battlefield::CallHelp(const Unit& unit, const Unit& against)
{
    for (Unit& each : units) {
        const MapObjAttr& attributes = each.state.objAttr;
        const bool isIdle = !each.target && !each.work && !each.shelled && !each.house && each.orders.empty() &&
                            !Has(each.state, MapObjState::MOVE);
        // The unit that was hit is among them, so if idle and armed it strikes back. They get a
        // target without an order, and so halt where they are once the foe is dead.
        if (isIdle && each.state.id.owner == unit.state.id.owner && attributes.speed > 0 && attributes.range > 0 &&
            Distance(each.state, unit.state) < InCall)
            each.target = against.state.id;
    }
}

void Battlefield::Strike(Unit& unit, Unit& foe)
{
    // Adds instead of setting anew, so time past the blow isn't lost: at -0.1 the next comes in
    // 0.9 seconds, and the pace stays at one a second.
    unit.untilBlow += BlowEvery;
    Hit(foe, Damage);
    CallHelp(foe, unit);
    // One time for both, as the message carries a single one for attacker and defender.
    unit.state.lastUpdateTime = foe.state.lastUpdateTime = Time();
    Tell<MapAttackResult>({.fightAttrObj = {unit.state.id, unit.state.curpos, foe.state.id, foe.state.curpos},
                           .attackerInfo = After(unit.state),
                           .defenderInfo = After(foe.state),
                           .time = unit.state.lastUpdateTime});
}

void Battlefield::Bombard(const Side& side, const Vector2D& centre, float radius, int damage)
{
    for (Unit& unit : units) {
        // Measured to the middle of a unit, not to its edge as in Distance. The side's own and its
        // friends' units are spared.
        if (Length(unit.state.curpos - centre) > radius || !AreFoes(side.id, unit.state.id.owner)) continue;
        Hit(unit, damage);
        Tell<NotifyChange>({.mapObj = unit.state});
    }
}

void Battlefield::Renew(const MapObjId& id)
{
    Unit* unit = Get(id);
    if (!unit) return;
    unit->state.objAttr.curHp = unit->state.objAttr.maxHp;
    unit->state.lastUpdateTime = Time();
    Tell<NotifyChange>({.mapObj = unit->state});
}

void Battlefield::Drop(Side& side, const CombatWeaponInfo& weapon, const Vector2D& place)
{
    // No message is needed: the next UpdateView shows it to those who look there.
    Add(side, weapon, place);
}

void Battlefield::SetOut(Unit& unit, std::vector<Vector2D> way)
{
    // Has to come before the new way is set, as Halt clears the way.
    if (Has(unit.state, MapObjState::ATTACK)) Halt(unit);
    if (IsShip(unit.state))
        for (Vector2D& place : way)
            place = ground.WaterAt(place);
    unit.state.destList = std::move(way);
    SetState(unit, MapObjState::MOVE);
    Tell<MoveBroadcast>({.id = unit.state.id, .curPos = unit.state.curpos, .toList = unit.state.destList});
}

void Battlefield::Halt(Unit& unit)
{
    // That it has stopped tells clients where it is, and nothing else.
    const bool didMore = Has(unit.state, MapObjState::ATTACK) || Has(unit.state, MapObjState::SpecialBehavior1);
    unit.state.destList.clear();
    SetState(unit, MapObjState::IDLE);
    if (didMore)
        Tell<NotifyChange>({.mapObj = unit.state});
    else
        Tell<MoveStopBroadcast>({.id = unit.state.id, .curpos = unit.state.curpos});
}

void Battlefield::SetState(Unit& unit, int32_t bit)
{
    int32_t& state = unit.state.objAttr.curState.value;
    // Replaces whatever was set, so a unit is in one state at a time. The transport plane on its
    // way is the exception, with a second bit.
    state = 1 << bit;
    if (unit.state.objAttr.orgType == TransportPlane && bit == MapObjState::MOVE) state |= 1 << MapObjState::Supplying;
    unit.state.lastUpdateTime = Time();
}

void Battlefield::Show(Side& side, std::weak_ptr<Peer> peer, const ViewParam& camera)
{
    side.player = std::move(peer);
    side.view = camera;
    // Whoever connects again knows of no units yet. With the record cleared, UpdateView sends all
    // that are in his view.
    for (Unit& unit : units)
        unit.seenBy.erase(side.id);
    UpdateView(side);
    TellOne<MoveToEnter>(side, {.facilityShadows = Plans(side)});
    if (attacksNeighbours) Look(side, {}, camera, false);
}

// Whether the side sees the unit now, and whether that is new or over.
static std::pair<bool, bool> See(std::set<int64_t>& seenBy, int64_t side, bool sees)
{
    // Also keeps the record, so a second call with the same answer reports no change.
    const bool changes = sees ? seenBy.insert(side).second : seenBy.erase(side) > 0;
    return {sees, changes};
}

void Battlefield::Look(Side& side, const MapId& map, const ViewParam& camera, bool isFirst)
{
    side.view = camera;
    ChangeViewRes::Data news{.mapId = map, .view = camera, .facilityShadows = Plans(side)};
    if (attacksNeighbours) news.canBeAttackedList = Reachable(side);
    for (Unit& unit : units) {
        // Forgetting him first makes whatever is in view count as new. Later calls send only the
        // difference to the last view, and as UpdateView uses the same record, it doesn't repeat
        // these units.
        if (isFirst) unit.seenBy.erase(side.id);
        const auto [sees, changes] = See(unit.seenBy, side.id, IsInView(side, unit));
        if (sees && changes) news.enterList.push_back(Share(unit.state));
        if (!sees && changes) news.leaveList.push_back(unit.state.id);
    }
    TellOne<ChangeViewRes>(side, news);
}

// Units that walk in and out of what the player sees.
void Battlefield::UpdateView(Side& side)
{
    MoveToEnter::Data entering;
    MoveToLeave::Data leaving;
    for (Unit& unit : units) {
        const auto [sees, changes] = See(unit.seenBy, side.id, IsInView(side, unit));
        if (sees && changes) entering.enterList.push_back(Share(unit.state));
        if (!sees && changes) leaving.leaveList.push_back(unit.state.id);
    }
    // This runs for all sides at every pass, so nothing is sent when nothing has changed.
    if (!entering.enterList.empty()) TellOne<MoveToEnter>(side, entering);
    if (!leaving.leaveList.empty()) TellOne<MoveToLeave>(side, leaving);
}

bool Battlefield::IsInView(const Side& side, const Unit& unit)
{
    // Who is inside a house leaves the clients' view and enters it again when he comes out.
    if (unit.house) return false;
    const Vector2D from = unit.state.curpos - side.view.bottomLeft;
    return from.x >= 0 && from.y >= 0 && from.x <= side.view.viewSize.x && from.y <= side.view.viewSize.y;
}

// Each change is newer than the last: clients pass over others.
int64_t Battlefield::Time()
{
    // Two changes in the same millisecond 5000 get 5000 and 5001, and if the clock is set back,
    // the count just goes on.
    return lastTime = std::max(lastTime + 1, Now());
}

}
