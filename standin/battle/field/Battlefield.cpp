/*
 * Moves the battle on by one time step and ties the subjects together. In a step each living unit
 * does the first thing that applies to it, then the destroyed are cleared away, guests of former
 * allies are sent out, and conquests, engineers and sight have their turn. Marches call back here
 * when a unit has reached its goal, and the event type of the order decides which subject goes on
 * with it.
 */
#include "standin/battle/field/Battlefield.h"

#include "protocol/messages/client/view.h"

namespace standin {

using namespace qv;

Battlefield::Battlefield(Ground land, const TCombatWeaponInfo& weapons, const TCombatArmyType& kinds,
                         const Levels& levels)
    : forces(weapons, kinds, levels), ground(std::move(land))
{
    // The handlers keep a pointer to this object, and the subjects hold references to its members,
    // so it must stay at the address where it was built.
    marches.onArrival = [this](Unit& unit, const ExecuteListBean& order) { Arrive(unit, order); };
    marches.onRecall = [this](const Unit& unit) { engineers.Recall(unit.state.id); };
    engineers.onNewPlans = [this](Side& side) { sight.LookAgain(side); };
    // Without this-> the name would mean the parameter, which has already been moved from. New
    // owners change what borders on what, which matters to sight only where onlyNeighbours is set.
    this->land.onNewOwners = [this] {
        for (auto& [id, side] : forces.sides)
            if (borders.onlyNeighbours && !side.player.expired()) sight.LookAgain(side);
    };
    settlers.Begin();
}

void Battlefield::Pass(float seconds)
{
    // Nothing that Act sets off may add or erase units, or this loop breaks. That is why a capture
    // is merely queued here and carried out by conquests.Pass.
    for (Unit& unit : forces.units)
        if (!Has(unit.state, MapObjState::DEAD)) Act(unit, seconds);
    Bury(seconds);
    SendAwayFormerAllies();
    conquests.Pass();
    engineers.Pass();
    sight.Pass();
}

// The order of the checks is the order of precedence: work, shelling, fighting, the next order,
// looking around, walking, and last the standing habits of an idle unit. Help runs down and
// shields are kept up to date whatever the unit does.
void Battlefield::Act(Unit& unit, float seconds)
{
    unit.helped = std::max(unit.helped - seconds, 0.f);
    if (IsCity(unit.state)) shields.Update(unit);
    if (unit.work) return works.GoOn(unit, seconds);
    if (unit.shelled) {
        if (!fights.GoOnShelling(unit, seconds)) behaviours.End(forces.OwnerOf(unit), unit.state.id);
        return;
    }
    if (unit.house || Has(unit.state, MapObjState::RUIN)) return;
    if (unit.target) return fights.GoOn(unit, seconds);
    if (!unit.orders.empty() && !Has(unit.state, MapObjState::MOVE)) return marches.GoOn(unit);
    // Also on the march, so a unit that meets a foe stops walking. It begins to fight in the next
    // step.
    fights.LookAround(unit);
    if (unit.target) return;
    if (Has(unit.state, MapObjState::MOVE)) return marches.Walk(unit, seconds);
    // The two ends of the beat change places: at (0, 0) with the beat at (10, 0) it sets out for
    // (10, 0) and keeps (0, 0) for the way back.
    if (unit.beat) marches.SetOut(unit, {std::exchange(*unit.beat, unit.state.curpos)});
    if (unit.leader) marches.KeepUp(unit);
    if (unit.post && *unit.post != unit.state.curpos) marches.SetOut(unit, {*unit.post});
}

// Buildings, ships and planes of the alliance do.
bool Battlefield::TakesIn(const Unit& house, const Unit& unit) const
{
    return house.state.id != unit.state.id && !Has(house.state, MapObjState::Buiding) &&
           !Has(house.state, MapObjState::RUIN) && (!IsTroop(house.state) || BranchOf(house.state) != Branch::Land) &&
           diplomacy.AreComrades(house.state.id.owner, unit.state.id.owner) && Bases::CanGetIn(unit, house) &&
           bases.HasRoom(house);
}

void Battlefield::Arrive(Unit& unit, const ExecuteListBean& order)
{
    constexpr float Capture = 6; // seconds
    const Unit* goal = Find(order.targetId);
    if (order.eventType == Marches::Hold)
        behaviours.Arrive(unit, order.moveType, order.despos);
    else if (order.eventType == Marches::Enter && goal && TakesIn(*goal, unit))
        unit.house = order.targetId;
    else if (order.eventType == Marches::Capture && goal && Has(goal->state, MapObjState::RUIN))
        works.Start(unit, MapObjState::Occupying, Capture,
                    [this, id = order.targetId](Unit& army) { conquests.Capture(army.state.id.owner, id); });
    else if (order.eventType == Marches::Build)
        engineers.Come(unit.state.id.owner, order.moveType);
}

// A ship takes down all aboard; out of a base they come, also when it leaves ruins.
void Battlefield::EmptyWrecks()
{
    for (const Unit& wreck : forces.units) {
        if (!Has(wreck.state, MapObjState::DEAD) && !Has(wreck.state, MapObjState::RUIN)) continue;
        for (Unit& unit : forces.units)
            if (unit.house == wreck.state.id)
                IsTroop(wreck.state) ? forces.SetState(unit, MapObjState::DEAD) : bases.SendOut(unit);
    }
}

// Nobody opens the camps of an alliance that he has left. Off a ship they get as soon as it is near a shore.
void Battlefield::SendAwayFormerAllies()
{
    for (Unit& unit : forces.units)
        if (unit.house && !diplomacy.AreComrades(unit.house->owner, unit.state.id.owner) &&
            bases.CanSendOut(unit.state.id))
            bases.SendOut(unit);
}

// What is destroyed takes no part any more. Its wreck is still there for a while.
void Battlefield::Bury(float seconds)
{
    // Must come before the dead are erased, because whoever is inside is found through the wreck's
    // own entry.
    EmptyWrecks();
    constexpr float WreckLasts = 5; // seconds
    DelMapObject::Data gone;
    // Old wrecks are counted down before new ones are added, so a new one has its full time.
    // Clients are told to remove it when that has run out, though the unit has long left the list.
    for (Wreck& wreck : wrecks)
        if ((wreck.left -= seconds) <= 0) gone.leaveList.push_back(wreck.id);
    std::erase_if(wrecks, [](const Wreck& wreck) { return wreck.left <= 0; });
    if (!gone.leaveList.empty()) forces.TellAll<DelMapObject>(gone);
    std::erase_if(forces.units, [this](const Unit& unit) {
        const bool isDead = Has(unit.state, MapObjState::DEAD);
        if (isDead) {
            wrecks.push_back({unit.state.id, WreckLasts});
            works.TellOfFacility(unit);
        }
        return isDead;
    });
}

void Battlefield::Help(const MapObjId& id, float seconds)
{
    // Help doesn't add up: with 10 seconds left, another 6 change nothing.
    if (Unit* unit = forces.Find(id)) unit->helped = std::max(unit->helped, seconds);
}

void Battlefield::Renew(const MapObjId& id)
{
    Unit* unit = forces.Find(id);
    if (!unit) return;
    unit->state.objAttr.curHp = unit->state.objAttr.maxHp;
    forces.TellChange(*unit);
}

}
