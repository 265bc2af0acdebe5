#include "standin/battle/field/Works.h"

#include "protocol/messages/client/view.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/facilities.h"

namespace standin {

using namespace qv;
using qvio::Share;

constexpr float RepairTime = 8, DemolitionTime = 6, RebuildingTime = 10; // seconds

void Works::Start(Unit& unit, int32_t state, float seconds, std::function<void(Unit&)> done)
{
    forces.SetState(unit, state);
    MapObjState& current = unit.state.objAttr.curState;
    current.value |= 1 << MapObjState::IDLE;
    current.processes = {{state, Share(ProcessState{.totalTime = static_cast<int32_t>(seconds), .timeFactor = 1})}};
    unit.work = Unit::Work{seconds, std::move(done)};
    forces.TellChange(unit);
    TellOfFacility(unit);
}

void Works::GoOn(Unit& unit, float seconds)
{
    unit.work->left -= seconds;
    if (unit.work->left > 0) return;
    const auto done = std::move(unit.work->done);
    End(unit);
    done(unit);
    forces.TellChange(unit);
}

void Works::End(Unit& unit)
{
    unit.work.reset();
    unit.shelled.reset();
    unit.state.objAttr.curState.processes.clear();
    forces.SetState(unit, MapObjState::IDLE);
    forces.TellChange(unit);
    TellOfFacility(unit);
}

void Works::TellOfFacility(const Unit& unit) const
{
    if (BranchOf(unit.state) != Branch::Facility) return;
    const Side& owner = forces.OwnerOf(unit);
    if (Has(unit.state, MapObjState::DEAD))
        Forces::Tell<DelFacility>(owner, {.id = unit.state.id});
    else
        Forces::Tell<RequestRes>(owner, {.reqType = FacilityListInfoRes::PROTOCOL_TYPE});
}

// --- Buildings

bool LeavesRuins(const EnterAttr& object)
{
    return !IsTroop(object) && BranchOf(object) != Branch::Facility;
}

bool Works::CanWorkOn(const Side& side, const MapObjId& id, int32_t state) const
{
    const Unit* building = forces.FindOwn(side, id);
    if (!building || IsTroop(building->state)) return false;
    const EnterAttr& object = building->state;
    const bool isRuin = Has(object, MapObjState::RUIN), isBusy = building->work.has_value();
    switch (state) {
    case MapObjState::Pacifying:
        return isRuin;
    case MapObjState::Repairing:
        return !isRuin && !isBusy && object.objAttr.curHp < object.objAttr.maxHp;
    case MapObjState::Leveluping:
        return !isRuin && !isBusy && object.level < forces.weapons.Get(object.objAttr.weaType)->maxLevel;
    default: // centres stay
        return (!isBusy || Has(object, MapObjState::Repairing)) && BranchOf(object) > Branch::Centre;
    }
}

void Works::WorkOn(const Side& side, const MapObjId& id, int32_t state)
{
    if (!CanWorkOn(side, id, state)) return;
    Unit& building = *forces.Find(id);
    switch (state) {
    case MapObjState::Repairing:
    case MapObjState::Pacifying:
        return Start(building, state, RepairTime,
                     [](Unit& whole) { whole.state.objAttr.curHp = whole.state.objAttr.maxHp; });
    case MapObjState::Leveluping:
        return Start(building, state, UpgradeTime, [](Unit& better) { better.state.level++; });
    default:
        return Start(building, MapObjState::Destroying, DemolitionTime,
                     [this](Unit& gone) { forces.SetState(gone, MapObjState::DEAD); });
    }
}

bool Works::GiveUp(const Side& side, const MapObjId& id)
{
    Unit* unit = forces.FindOwn(side, id);
    if (!unit || !unit->work) return false;
    const bool isSite = Has(unit->state, MapObjState::Buiding);
    End(*unit);
    if (isSite) {
        forces.SetState(*unit, MapObjState::DEAD);
        forces.TellChange(*unit);
    } else if (unit->state.objAttr.curHp <= 1 && LeavesRuins(unit->state)) {
        forces.SetState(*unit, MapObjState::RUIN);
        forces.TellChange(*unit);
    }
    return true;
}

bool Works::Finish(const Side& side, const MapObjId& id)
{
    Unit* unit = forces.FindOwn(side, id);
    if (!unit || !unit->work) return false;
    unit->work->left = 0;
    return true;
}

void Works::Construct(Side& side, int32_t weapon, const Vector2D& place)
{
    if (!forces.weapons.Get(weapon)) return;
    Unit& site = forces.Add(side, weapon, place);
    site.state.id.instance = side.nextInstance++;
    site.state.objAttr.curHp = 1;
    Start(site, MapObjState::Buiding, BuildingTime, [this](Unit& done) {
        done.state.objAttr.curHp = done.state.objAttr.maxHp;
        if (onBuilt) onBuilt(done.state);
    });
}

void Works::Rebuild(const MapObjId& id, int32_t weapon)
{
    Unit* centre = forces.Find(id);
    const CombatWeaponInfo* kind = forces.weapons.Get(weapon);
    if (!centre || !kind || centre->work) return;
    Start(*centre, MapObjState::RebuildingToCity, RebuildingTime, [kind](Unit& built) {
        built.state.objAttr.weaType = kind->id;
        built.state.objAttr.orgType = kind->armyType;
    });
}

}
