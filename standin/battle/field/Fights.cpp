#include "standin/battle/field/Fights.h"

#include "protocol/messages/client/attack.h"
#include "standin/battle/field/Places.h"
#include "standin/battle/field/Shields.h"

#include <algorithm>

namespace standin {

using namespace qv;
using qvio::Share;

constexpr int Damage = 12;                     // of a blow
constexpr float BlowEvery = 1, ShellEvery = 3; // seconds

// To its edge: a city is large.
static float DistanceTo(const EnterAttr& object, const EnterAttr& from)
{
    return Distance(object.curpos, from.curpos) - object.objAttr.coliRadius;
}

void Fights::GoOn(Unit& unit, float seconds)
{
    Unit* foe = forces.Find(*unit.target);
    if (foe && CanHit(unit.state.id.owner, *foe)) return Fight(unit, DefenderOf(*foe, unit), seconds);
    // Whom it met on its way is dead; or whom it was sent to.
    const bool goesOn = !unit.orders.empty() && unit.orders[0]->targetId != *unit.target;
    goesOn ? marches.Begin(unit) : marches.Finish(unit);
}

void Fights::LookAround(Unit& unit)
{
    // Troops on the march pass by; patrols don't, nor does an attack.
    const bool attacks = !unit.orders.empty() && unit.orders[0]->eventType == Marches::Attack;
    if (Has(unit.state, MapObjState::MOVE) && !unit.beat && !attacks) return;
    const MapObjAttr& attributes = unit.state.objAttr;
    if (const Unit* near = NearestFoe(unit, IsTroop(unit.state) ? attributes.awareRadius : attributes.range))
        unit.target = near->state.id;
}

Unit* Fights::NearestFoe(const Unit& unit, float reach, bool isTroop)
{
    if (unit.state.objAttr.range <= 0) return nullptr;
    Unit* nearest = nullptr;
    for (Unit& other : forces.units) {
        if (isTroop && !IsTroop(other.state)) continue;
        const float distance = DistanceTo(other.state, unit.state);
        if (distance > reach || !CanHit(unit.state.id.owner, other)) continue;
        if (!borders.MayAttack(unit.state.id.owner, other) || !marches.CanReach(unit, other)) continue;
        nearest = &other;
        reach = distance;
    }
    return nearest;
}

bool Fights::CanHit(int64_t side, const Unit& foe) const
{
    return diplomacy.AreFoes(side, foe.state.id.owner) && !Shields::Covers(foe) && !foe.house &&
           !Has(foe.state, MapObjState::DEAD) && !Has(foe.state, MapObjState::RUIN);
}

// Who attacks a building first deals with the troops that he sees around it.
Unit& Fights::DefenderOf(Unit& foe, Unit& attacker)
{
    if (IsTroop(foe.state) || !IsTroop(attacker.state)) return foe;
    Unit* defender = NearestFoe(attacker, attacker.state.objAttr.awareRadius, true);
    if (!defender) return foe;
    if (Has(attacker.state, MapObjState::ATTACK)) marches.Halt(attacker);
    attacker.target = defender->state.id;
    return *defender;
}

// Whoever comes from the same side spreads out before the foe.
static Vector2D PlaceBefore(const EnterAttr& foe, const EnterAttr& attacker)
{
    constexpr int Places = 7;
    constexpr float Between = 0.35f, Near = 0.8f; // radians; of the range
    const Vector2D way = attacker.curpos - foe.curpos;
    const float turn = (static_cast<float>(attacker.id.instance % Places) - Places / 2) * Between;
    const Vector2D turned{way.x * std::cos(turn) - way.y * std::sin(turn),
                          way.x * std::sin(turn) + way.y * std::cos(turn)};
    return foe.curpos + turned * (attacker.objAttr.range * Near / Length(way));
}

void Fights::Fight(Unit& unit, Unit& foe, float seconds)
{
    const EnterAttr& state = unit.state;
    if (DistanceTo(foe.state, state) > state.objAttr.range) {
        if (!IsTroop(state)) return unit.target.reset();
        const bool isComing = Has(state, MapObjState::MOVE) && !state.destList.empty() &&
                              Distance(state.destList.back(), foe.state.curpos) < state.objAttr.range;
        if (!isComing)
            marches.SetOut(unit, {BranchOf(state) == Branch::Sea ? foe.state.curpos : PlaceBefore(foe.state, state)});
        return marches.Walk(unit, seconds);
    }
    if (!Has(state, MapObjState::ATTACK)) {
        if (Has(state, MapObjState::MOVE)) marches.Halt(unit);
        forces.SetState(unit, MapObjState::ATTACK);
        forces.TellAll<MapStartAttack>({.fightAttrObj = {state.id, state.curpos, foe.state.id, foe.state.curpos},
                                        .time = state.lastUpdateTime,
                                        .curState = state.objAttr.curState});
        unit.untilBlow = BlowEvery;
    }
    unit.untilBlow -= seconds;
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

void Fights::Strike(Unit& unit, Unit& foe)
{
    unit.untilBlow += BlowEvery;
    Hit(foe, Damage);
    CallHelp(foe, unit);
    unit.state.lastUpdateTime = foe.state.lastUpdateTime = forces.Time();
    forces.TellAll<MapAttackResult>({.fightAttrObj = {unit.state.id, unit.state.curpos, foe.state.id, foe.state.curpos},
                                     .attackerInfo = After(unit.state),
                                     .defenderInfo = After(foe.state),
                                     .time = unit.state.lastUpdateTime});
}

void Fights::Hit(Unit& foe, int damage)
{
    MapObjAttr& hit = foe.state.objAttr;
    const int least = LeavesRuins(foe.state);
    hit.curHp = std::max(hit.curHp - damage, least);
    foe.state.lastUpdateTime = forces.Time();
    if (hit.curHp > least || Has(foe.state, MapObjState::RUIN)) return;
    if (foe.work) works.End(foe);
    forces.SetState(foe, least > 0 ? MapObjState::RUIN : MapObjState::DEAD);
    if (least == 0 && onLoss) onLoss(foe.state);
}

// Troops beside it that have nothing to do help.
void Fights::CallHelp(const Unit& unit, const Unit& against)
{
    constexpr float InCall = 60;
    for (Unit& each : forces.units) {
        const bool isIdle = !each.target && !each.work && !each.shelled && !each.house && each.orders.empty() &&
                            !Has(each.state, MapObjState::MOVE);
        if (isIdle && each.state.id.owner == unit.state.id.owner && IsTroop(each.state) &&
            each.state.objAttr.range > 0 && DistanceTo(unit.state, each.state) < InCall)
            each.target = against.state.id;
    }
}

// --- From afar

void Fights::Bombard(const Side& side, const Vector2D& centre, float radius, int damage)
{
    for (Unit& unit : forces.units) {
        if (Distance(unit.state.curpos, centre) > radius || !CanHit(side.id, unit)) continue;
        Hit(unit, damage);
        forces.TellChange(unit);
    }
}

void Fights::Shell(Unit& gun, const Vector2D& place)
{
    constexpr int32_t Bombers = 103; // their army type; they fly there
    const MapObjAttr& kind = gun.state.objAttr;
    if (kind.orgType != Bombers && Distance(place, gun.state.curpos) > kind.range) return;
    gun.orders.clear();
    gun.target.reset();
    marches.Halt(gun);
    gun.shelled = place;
    gun.untilBlow = ShellEvery;
    forces.SetState(gun, MapObjState::ATTACK);
    gun.state.objAttr.curState.value |= 1 << MapObjState::SpecialBehavior2;
    forces.TellAll<MapStartAoeAttack>({.attackerId = gun.state.id,
                                       .targetPos = place,
                                       .time = gun.state.lastUpdateTime,
                                       .curState = gun.state.objAttr.curState});
}

void Fights::GoOnShelling(Unit& gun, float seconds)
{
    constexpr float Reach = 30;
    constexpr int ShellDamage = 20;
    gun.untilBlow -= seconds;
    if (gun.untilBlow > 0) return;
    gun.untilBlow += ShellEvery;
    MapAoeAttackResult::Data result{
        .attackerId = gun.state.id, .attackerInfo = After(gun.state), .time = forces.Time()};
    for (Unit& foe : forces.units) {
        if (Distance(foe.state.curpos, *gun.shelled) > Reach || !CanHit(gun.state.id.owner, foe)) continue;
        Hit(foe, ShellDamage);
        result.defenderInfoList[foe.state.id] = Share(After(foe.state));
    }
    forces.TellAll<MapAoeAttackResult>(result);
}

}
