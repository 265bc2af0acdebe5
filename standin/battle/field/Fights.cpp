/*
 * Carries a fight from noticing a foe to his loss. LookAround gives a unit its target, GoOn checks
 * with each step whether he can still be fought, and Fight closes in, takes aim and lets Strike
 * deal the blow. Guns that were given a place go through Shell and GoOnShelling instead, but count
 * down the same untilBlow. Blows, shells, bombardments and devastation all end in Hit, which turns
 * damage into lost health, ruins or death and keeps the score. GoOn needs a target to be set, and
 * GoOnShelling a shelled place.
 */
#include "standin/battle/field/Fights.h"

#include "protocol/messages/client/attack.h"
#include "standin/battle/field/Places.h"
#include "standin/battle/field/Shields.h"

#include <algorithm>
#include <numbers>
#include <utility>

namespace standin {

using namespace qv;
using qvio::Share;

constexpr float BlowEvery = 1, ShellEvery = 3; // seconds

// To its edge: a city is large.
static float DistanceTo(const EnterAttr& object, const EnterAttr& from)
{
    // Negative for whoever stands within its radius, which counts as in reach.
    return Distance(object.curpos, from.curpos) - object.objAttr.coliRadius;
}

static bool IsInRange(const EnterAttr& foe, const EnterAttr& attacker, const Vector2D& from)
{
    // The place is given apart from the attacker, so that one he hasn't reached yet can be tested.
    // With a range of 50 and a foe of radius 10 he may stand up to 60 from the centre.
    return Distance(foe.curpos, from) - foe.objAttr.coliRadius <= attacker.objAttr.range;
}

// Whoever hides in the woods neither is found nor gives himself away.
static bool Hides(const Unit& unit)
{
    constexpr int32_t ScoutCars = 9; // army type
    return unit.state.objAttr.orgType == ScoutCars && Has(unit.state, MapObjState::SpecialBehavior1);
}

void Fights::Uncover(const Unit& scout)
{
    const EnterAttr& from = scout.state;
    for (Unit& unit : forces.units) {
        // Here the distance goes to the centre of whoever hides, not to its edge.
        const bool isFound = Hides(unit) && CanHit(from.id.owner, unit) &&
                             Distance(unit.state.curpos, from.curpos) <= from.objAttr.viewRadius;
        if (!isFound) continue;
        works.End(unit);
        // Adds one bit and leaves the unit's other states as they are.
        unit.state.objAttr.curState.value |= 1 << MapObjState::SpecialBehavior2;
        forces.TellChange(unit);
    }
}

void Fights::GoOn(Unit& unit, float seconds)
{
    Unit* foe = forces.Find(*unit.target);
    // Checked anew with each step, since a foe may hide, get under a shield or fall to others
    // between two blows.
    if (foe && !Hides(*foe) && CanHit(unit.state.id.owner, *foe) && marches.CanFight(unit, *foe))
        return Fight(unit, DefenderOf(*foe, unit), seconds);
    // Whom it met on its way is dead, or has sailed away; or whom it was sent to.
    if (!unit.orders.empty() && unit.orders[0]->targetId != *unit.target) return marches.Begin(unit);
    // Without a foe this is false, so the next line returns before it looks at his state.
    const bool isFar = foe && !IsInRange(foe->state, unit.state, unit.state.curpos);
    // Just a foe in ruins that is still out of range is worth going on to. In all other cases the
    // unit is done here.
    if (unit.orders.empty() || !isFar || !Has(foe->state, MapObjState::RUIN)) return marches.Finish(unit);
    // Others were quicker: it joins them there.
    unit.target.reset();
    // The order is kept while the target goes, so the unit walks to the ruins without fighting
    // them.
    marches.SetOut(unit, {PlaceBefore(foe->state, unit)});
}

// How far it looks for foes.
static float ViewOf(const EnterAttr& object)
{
    // Troops can walk up to a foe beyond their range. Anything else stays where it is, and Fight
    // would end at once for a foe it can't reach.
    return IsTroop(object) ? object.objAttr.awareRadius : object.objAttr.range;
}

void Fights::LookAround(Unit& unit)
{
    // Troops on the march pass by; patrols don't, nor does an attack.
    const bool attacks = !unit.orders.empty() && unit.orders[0]->eventType == Marches::Attack;
    if ((Has(unit.state, MapObjState::MOVE) && !unit.beat && !attacks) || Hides(unit)) return;
    // When nobody is near, the target stays as it was.
    if (const Unit* near = NearestFoe(unit, ViewOf(unit.state))) unit.target = near->state.id;
}

bool Fights::Concerns(const EnterAttr& foe, const Unit& unit)
{
    if (!unit.post) return true;
    // Only aircraft leave it meanwhile.
    const bool flies = BranchOf(unit.state) == Branch::Air;
    const float reach = flies ? unit.state.objAttr.awareRadius : unit.state.objAttr.range;
    // Measured from the post, not from where the unit is now, so a chase can't draw it further and
    // further away.
    return Distance(foe.curpos, *unit.post) - foe.objAttr.coliRadius <= reach;
}

bool Fights::AreWatched(const Unit& ruins) const
{
    return std::ranges::any_of(forces.units, [&](const Unit& foe) {
        const EnterAttr& state = foe.state;
        const int64_t side = state.id.owner;
        // CanHit can't be used, as it refuses whatever is in ruins. The rest is asked from the
        // foe's side: he must be able to fire, see this far and be allowed to attack here.
        return diplomacy.AreFoes(side, ruins.state.id.owner) && !Shields::Covers(ruins) && !foe.house &&
               !Has(state, MapObjState::RUIN) && state.objAttr.range > 0 &&
               DistanceTo(ruins.state, state) <= ViewOf(state) && Concerns(ruins.state, foe) &&
               borders.MayAttack(side, ruins) && marches.CanFight(foe, ruins);
    });
}

Unit* Fights::NearestFoe(const Unit& unit, float reach, bool isTroop)
{
    if (unit.state.objAttr.range <= 0) return nullptr;
    Unit* nearest = nullptr;
    for (Unit& other : forces.units) {
        if ((isTroop && !IsTroop(other.state)) || Hides(other)) continue;
        const float distance = DistanceTo(other.state, unit.state);
        // The reach shrinks with each find. From 100, with foes at 80, 90 and 60, it takes the
        // first, passes over the second and ends with the third. Of two at the same distance the
        // later one wins.
        if (distance > reach || !Concerns(other.state, unit) || !CanHit(unit.state.id.owner, other)) continue;
        if (!borders.MayAttack(unit.state.id.owner, other) || !marches.CanFight(unit, other)) continue;
        nearest = &other;
        reach = distance;
    }
    return nearest;
}

bool Fights::CanHit(int64_t side, const Unit& foe) const
{
    // Hiding is no part of this. Whoever looks for a target asks Hides as well, while shells and
    // bombardments also hit those who hide.
    return diplomacy.AreFoes(side, foe.state.id.owner) && !Shields::Covers(foe) && !foe.house &&
           !Has(foe.state, MapObjState::DEAD) && !Has(foe.state, MapObjState::RUIN);
}

// Who attacks a building first deals with the troops that he sees around it.
Unit& Fights::DefenderOf(Unit& foe, Unit& attacker)
{
    // Troops as a target are fought directly, and a building that attacks doesn't change its
    // target here.
    if (IsTroop(foe.state) || !IsTroop(attacker.state)) return foe;
    Unit* defender = NearestFoe(attacker, attacker.state.objAttr.awareRadius, true);
    if (!defender) return foe;
    // Fight opens an attack just while ATTACK isn't set, so the one on the building has to end
    // before the target changes.
    if (Has(attacker.state, MapObjState::ATTACK)) marches.Halt(attacker);
    // An order to attack still names the building, and GoOn takes it up again when the defender is
    // gone.
    attacker.target = defender->state.id;
    return *defender;
}

bool Fights::HasRoom(const Unit& unit, const Vector2D& place) const
{
    constexpr float Touching = 0.85f; // of the gap between units
    return std::ranges::none_of(forces.units, [&](const Unit& other) {
        const EnterAttr& state = other.state;
        const bool isGoing = Has(state, MapObjState::MOVE) && !state.destList.empty();
        return state.id != unit.state.id && (IsTroop(state) || BranchOf(state) == Branch::Facility) && !other.house &&
               Distance(isGoing ? state.destList.back() : state.curpos, place) < Gap * Touching;
    });
}

// Whoever comes from the same side spreads out before the foe.
Vector2D Fights::PlaceBefore(const EnterAttr& foe, const Unit& attacker) const
{
    // The rest is slack, in case PlaceFor moves the place a little. With a range of 50 and a foe
    // of radius 10 it aims at 55 from the centre, where 60 would still do.
    constexpr float Near = 0.9f; // of the range
    const EnterAttr& state = attacker.state;
    const Vector2D way = state.curpos - foe.curpos;
    const float distance = foe.objAttr.coliRadius + state.objAttr.range * Near;
    // One step is an angle whose arc is one Gap long. The straight line between neighbours is a
    // bit shorter, which Touching in HasRoom allows for.
    const float straight = std::atan2(way.y, way.x), step = Gap / distance;
    for (int i = 0; static_cast<float>(i) * step < 2 * std::numbers::pi_v<float>; ++i) {
        // Tries the straight way first and then turns to both sides in turn, by 0, -1, 1, -2, 2
        // steps and so on, until it has been around the whole circle.
        const float turn = straight + static_cast<float>(i % 2 == 0 ? i / 2 : -(i + 1) / 2) * step;
        const Vector2D place =
            marches.PlaceFor(attacker, foe.curpos + Vector2D{distance * std::cos(turn), distance * std::sin(turn)});
        // The place may have been moved, so range and room are tested for what came back.
        if (IsInRange(foe, state, place) && HasRoom(attacker, place)) return place;
    }
    // No place has room. Ships head for the foe himself; others take the straight place and share
    // it.
    return BranchOf(state) == Branch::Sea ? foe.curpos : foe.curpos + way * (distance / Length(way));
}

void Fights::Fight(Unit& unit, Unit& foe, float seconds)
{
    // The time also runs while the unit is still coming closer.
    unit.untilBlow -= seconds;
    const EnterAttr& state = unit.state;
    const bool isMoving = Has(state, MapObjState::MOVE) && !state.destList.empty();
    // It is as good as there when what is left of the way fits into this step.
    const bool isThere = !isMoving || Distance(state.destList.back(), state.curpos) <= state.objAttr.speed * seconds;
    const bool isNear = IsInRange(foe.state, state, state.curpos);
    // Whatever isn't a troop can't follow a foe out of range, and a guard doesn't follow him away
    // from its post.
    if (!Concerns(foe.state, unit) || (!isNear && !IsTroop(state))) return marches.Finish(unit);
    if (!isNear || (!isThere && !HasRoom(unit, state.curpos))) {
        // A way that already ends within range is kept. A new one is needed when the foe has moved
        // off or the unit would stop where there is no room.
        const bool isComing = !isThere && IsInRange(foe.state, state, state.destList.back());
        if (!isComing) marches.SetOut(unit, {PlaceBefore(foe.state, unit)});
        // Whoever is on the march is out of range again with the next step.
        if (!marches.Advance(unit, seconds) || !IsInRange(foe.state, state, state.curpos)) return;
    }
    if (!Has(state, MapObjState::ATTACK)) {
        if (Has(state, MapObjState::MOVE)) marches.Halt(unit);
        forces.SetState(unit, MapObjState::ATTACK);
        forces.TellAll<MapStartAttack>({.fightAttrObj = {state.id, state.curpos, foe.state.id, foe.state.curpos},
                                        .time = state.lastUpdateTime,
                                        .curState = state.objAttr.curState});
        // It aims first. After that it fires at him whenever he is in reach, however often he gets away.
        const bool isNew = std::exchange(unit.aimedAt, foe.state.id) != foe.state.id;
        // With steps of 0.25 seconds a new foe is hit after another 0.75. For one it has aimed at
        // before, time that ran out on the way isn't saved up: -5 becomes 0, which gives one blow
        // at once and not one with each step until it has caught up.
        unit.untilBlow = isNew ? BlowEvery - seconds : std::max(unit.untilBlow, 0.f);
        if (onAttack) onAttack(state.id.owner, foe);
    }
    if (unit.untilBlow <= 0) Strike(unit, foe);
}

static BattleMapObjInfo After(const EnterAttr& state)
{
    const MapObjAttr& attributes = state.objAttr;
    return {.curState = attributes.curState,
            .speed = attributes.speed,
            .curHp = attributes.curHp,
            .maxHp = attributes.maxHp};
}

// What its card says, as far as the foe's walls or armour let it through.
float Fights::Blow(const Unit& unit, const Unit& foe) const
{
    constexpr float Weight = 1.5f, Half = 60; // that much defence takes half
    const auto defence = static_cast<float>(forces.weapons.Get(foe.state.objAttr.weaType)->defenceVal);
    // An attack of 100 does 150 against no defence, 75 against a defence of 60 and 50 against 120.
    return Weight * forces.AttackOn(unit, foe) * Half / (Half + defence);
}

void Fights::Strike(Unit& unit, Unit& foe)
{
    // Added, not set, so that being late doesn't slow the rhythm: from -0.1 the next blow is due
    // in 0.9 seconds.
    unit.untilBlow += BlowEvery;
    unit.kills += Hit(unit.state.id.owner, foe, Blow(unit, foe));
    // The foe's side is called even when this blow has destroyed him.
    CallHelp(foe, unit);
    unit.state.lastUpdateTime = foe.state.lastUpdateTime = forces.Time();
    forces.TellAll<MapAttackResult>({.fightAttrObj = {unit.state.id, unit.state.curpos, foe.state.id, foe.state.curpos},
                                     .attackerInfo = After(unit.state),
                                     .defenderInfo = After(foe.state),
                                     .time = unit.state.lastUpdateTime});
}

bool Fights::Hit(int64_t by, Unit& foe, float damage)
{
    MapObjAttr& hit = foe.state.objAttr;
    // For what leaves ruins this is above 0. Its health stops there, and it can be rebuilt from
    // ruins where others die.
    const int least = LeavesRuins(foe.state);
    foe.wound += damage / forces.StrengthOf(foe).defence;
    const auto lost = static_cast<int>(foe.wound);
    // The fraction is kept for the next hit. With a defence of 2, two hits of 5 make 2.5 each: the
    // first takes 2 and leaves 0.5, the second takes 3.
    foe.wound -= static_cast<float>(lost);
    hit.curHp = std::max(hit.curHp - lost, least);
    foe.state.lastUpdateTime = forces.Time();
    // Ruins don't fall twice. The dead must not be passed in, as their loss would be counted
    // again; the callers leave them out.
    if (hit.curHp > least || Has(foe.state, MapObjState::RUIN)) return false;
    if (foe.work) works.Fail(foe);
    forces.SetState(foe, least > 0 ? MapObjState::RUIN : MapObjState::DEAD);
    // Ruins count neither as a loss nor as a kill.
    if (least > 0) return false;
    forces.OwnerOf(foe).lost++;
    // Devastate also hits the side's own units, and those don't add to what it has destroyed. The
    // side must be a known one, or at throws.
    if (by != foe.state.id.owner) forces.sides.at(by).destroyed++;
    if (onLoss) onLoss(by, foe.state);
    return true;
}

// Troops beside it that have nothing to do help.
void Fights::CallHelp(const Unit& unit, const Unit& against)
{
    constexpr float InCall = 60;
    for (Unit& each : forces.units) {
        const bool isIdle = !each.target && !each.work && !each.shelled && !each.house && each.orders.empty() &&
                            !Has(each.state, MapObjState::MOVE) && !Hides(each);
        // Help comes from the same owner, not from his alliance. The unit that was hit is among
        // those asked, so it strikes back if it was idle.
        if (isIdle && each.state.id.owner == unit.state.id.owner && IsTroop(each.state) &&
            each.state.objAttr.range > 0 && DistanceTo(unit.state, each.state) < InCall &&
            Concerns(against.state, each) && marches.CanFight(each, against))
            each.target = against.state.id;
    }
}

// --- From afar

void Fights::Bombard(const Side& side, const Vector2D& centre, float radius, float damage)
{
    for (Unit& unit : forces.units) {
        if (Distance(unit.state.curpos, centre) > radius || !CanHit(side.id, unit)) continue;
        // Hit itself tells nobody about the lost health, so the change is sent right after it.
        Hit(side.id, unit, damage);
        forces.TellChange(unit);
    }
}

bool Fights::IsShielded(const Side& side, const Vector2D& centre, float radius) const
{
    bool isShielded = false;
    for (const Unit& unit : forces.units) {
        if (Distance(unit.state.curpos, centre) > radius) continue;
        // One foe in the open is enough for a no. An empty circle also gives no, as no shield was
        // met there.
        if (CanHit(side.id, unit)) return false;
        isShielded = isShielded || (Shields::Covers(unit) && diplomacy.AreFoes(side.id, unit.state.id.owner));
    }
    return isShielded;
}

std::vector<EnterAttr> Fights::Devastate(int64_t by, int32_t area, float damage)
{
    std::vector<EnterAttr> hit;
    for (Unit& unit : forces.units) {
        // Nobody asks here whose unit it is. Apart from that these are the conditions of CanHit.
        const bool isStanding = !unit.house && !Shields::Covers(unit) && !Has(unit.state, MapObjState::DEAD) &&
                                !Has(unit.state, MapObjState::RUIN);
        if (!isStanding || ground.AreaAt(unit.state.curpos) != area) continue;
        Hit(by, unit, damage);
        forces.TellChange(unit);
        // Copied after the hit, so the list shows what is left of each unit.
        hit.push_back(unit.state);
    }
    return hit;
}

void Fights::Shell(Unit& gun, const Vector2D& place)
{
    gun.shelled = place;
    // The first shell falls after a full interval, not at once.
    gun.untilBlow = ShellEvery;
    forces.SetState(gun, MapObjState::ATTACK);
    // Set after ATTACK and before the message, which carries both.
    gun.state.objAttr.curState.value |= 1 << MapObjState::SpecialBehavior2;
    forces.TellAll<MapStartAoeAttack>({.attackerId = gun.state.id,
                                       .targetPos = place,
                                       .time = gun.state.lastUpdateTime,
                                       .curState = gun.state.objAttr.curState});
}

bool Fights::GoOnShelling(Unit& gun, float seconds)
{
    constexpr float Shell = 1.5f; // blows
    gun.untilBlow -= seconds;
    // Still loading, which counts as going on.
    if (gun.untilBlow > 0) return true;
    gun.untilBlow += ShellEvery;
    MapAoeAttackResult::Data result{
        .attackerId = gun.state.id, .attackerInfo = After(gun.state), .time = forces.Time()};
    bool isDone = false;
    for (Unit& foe : forces.units) {
        if (Distance(foe.state.curpos, *gun.shelled) > ShellsHit) continue;
        if (!CanHit(gun.state.id.owner, foe)) {
            // A building that can't be hit suggests that the work is done, but that holds just if
            // nothing else was hit. Troops under a shield don't count for it.
            isDone = isDone || LeavesRuins(foe.state);
            continue;
        }
        gun.kills += Hit(gun.state.id.owner, foe, Shell * Blow(gun, foe));
        result.defenderInfoList[foe.state.id] = Share(After(foe.state));
    }
    forces.TellAll<MapAoeAttackResult>(result);
    // On bare ground it goes on firing, for no building there says that it is done. A building
    // that falls to this salvo is in the list, so the gun stops with the next one at the earliest.
    return !isDone || !result.defenderInfoList.empty();
}

}
