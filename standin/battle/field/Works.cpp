/*
 * Runs work that takes time: Start stores the seconds, the price and a function for the result,
 * GoOn counts down and calls that function, and End clears everything away. Orders for buildings
 * are checked by CanWorkOn before WorkOn or Repair start them. Work can stop early, too: Fail
 * reports a lost repair and GiveUp hands back what was unfinished. A unit has one piece of work at
 * a time, and payer and price are part of it, so they must be read before End.
 */
#include "standin/battle/field/Works.h"

#include "protocol/messages/client/view.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/facilities.h"

#include <algorithm>
#include <cmath>

namespace standin {

using namespace qv;
using qvio::Share;

constexpr float RepairTime = 8, DemolitionTime = 6, RebuildingTime = 10; // seconds

void Works::Start(Unit& unit, int32_t state, float seconds, std::function<void(Unit&)> done, Purse::Goods paid,
                  int64_t payer)
{
    forces.SetState(unit, state);
    MapObjState& current = unit.state.objAttr.curState;
    current.value |= 1 << MapObjState::IDLE;
    current.processes = {{state, Share(ProcessState{.totalTime = static_cast<int32_t>(seconds), .timeFactor = 1})}};
    // Replaces whatever work was there without a word to its payer. Who wants to settle that has
    // to do it before calling Start.
    unit.work = Unit::Work{seconds, std::move(done), std::move(paid), payer};
    forces.TellChange(unit);
    TellOfFacility(unit);
}

void Works::GoOn(Unit& unit, float seconds)
{
    // The unit must have work; this isn't checked here.
    unit.work->left -= seconds;
    // For those who see it only now.
    for (const auto& [state, progress] : unit.state.objAttr.curState.processes)
        progress->curTime = progress->totalTime - static_cast<int32_t>(std::lround(unit.work->left));
    if (unit.work->left > 0) return;
    // Taken out first, because End destroys the work and the function with it.
    const auto done = std::move(unit.work->done);
    End(unit);
    // Called after End, so that a state set by it, such as DEAD, isn't overwritten with IDLE. The
    // change is then told once more, with the result.
    done(unit);
    forces.TellChange(unit);
}

void Works::End(Unit& unit)
{
    // The price goes with the work; nothing is paid back here.
    unit.work.reset();
    unit.shelled.reset();
    unit.post.reset();
    unit.state.objAttr.curState.processes.clear();
    forces.SetState(unit, MapObjState::IDLE);
    forces.TellChange(unit);
    TellOfFacility(unit);
}

void Works::TellOfFacility(const Unit& unit) const
{
    if (BranchOf(unit.state) != Branch::Facility) return;
    const Side& owner = forces.OwnerOf(unit);
    // Reads the state, so it has to be called after SetState.
    if (Has(unit.state, MapObjState::DEAD))
        Forces::Tell<DelFacility>(owner, {.id = unit.state.id});
    else
        Forces::Tell<RequestRes>(owner, {.reqType = FacilityListInfoRes::PROTOCOL_TYPE});
}

// --- Buildings

bool IsBusy(const Unit& building)
{
    return building.work && !Has(building.state, MapObjState::Repairing);
}

bool LeavesRuins(const EnterAttr& object)
{
    return !IsTroop(object) && BranchOf(object) != Branch::Facility;
}

bool Works::CanWorkOn(const Side& side, const MapObjId& id, int32_t state) const
{
    const Unit* building = forces.FindOwnOrShared(side, id);
    if (!building || IsTroop(building->state)) return false;
    const EnterAttr& object = building->state;
    const bool isRuin = Has(object, MapObjState::RUIN), isBusy = IsBusy(*building);
    switch (state) {
    case MapObjState::Pacifying:
        return isRuin;
    case MapObjState::Repairing:
        // Asks for any work and not for isBusy: a repair gives way to an upgrade, but not to a
        // second repair.
        return !isRuin && !building->work && object.objAttr.curHp < object.objAttr.maxHp;
    case MapObjState::Leveluping:
        return !isRuin && !isBusy &&
               object.level < forces.levels.HighestOf(*forces.weapons.Get(object.objAttr.weaType));
    default: // centres stay
        // Army types from 400 on may go: 412 / 100 is 4, a building, while 307 gives 3, a centre.
        // A ruin can be pulled down as well.
        return !isBusy && BranchOf(object) > Branch::Centre;
    }
}

bool Works::WorkOn(const Side& side, const MapObjId& id, int32_t state, Purse::Goods paid, int32_t engineersLevel)
{
    if (state == MapObjState::Repairing) return Repair(side, id, 1, std::move(paid));
    if (!CanWorkOn(side, id, state)) return false;
    Unit& building = *forces.Find(id);
    const auto restore = [](Unit& whole) { whole.state.objAttr.curHp = whole.state.objAttr.maxHp; };
    const auto improve = [this](Unit& better) {
        forces.Become(better, better.state.objAttr.weaType, better.state.level + 1);
        if (onImproved) onImproved(better.state);
    };
    const auto pullDown = [this](Unit& gone) { forces.SetState(gone, MapObjState::DEAD); };
    // Start would drop the repair under way, so its hit points are added now and not after the
    // rest of its time.
    if (building.work) building.work->done(building); // a repair that gives way is paid for
    // Engineers of level 2 upgrade in 10 / 2 = 5 seconds; the level must be at least 1. Pulling
    // down is started without price or payer.
    if (state == MapObjState::Pacifying)
        Start(building, state, RepairTime, restore, std::move(paid), side.id);
    else if (state == MapObjState::Leveluping)
        Start(building, state, UpgradeTime / static_cast<float>(engineersLevel), improve, std::move(paid), side.id);
    else
        Start(building, MapObjState::Destroying, DemolitionTime, pullDown);
    return true;
}

int32_t Works::CountRepairs(const EnterAttr& building) const
{
    // At least 1, for it is the divisor below.
    const int32_t lost = building.objAttr.maxHp - building.objAttr.curHp, atOnce = std::max(repairedAtOnce, 1);
    // Rounded up: 1200 lost points at 500 each give (1200 + 499) / 500 = 3 repairs, none lost give
    // 0.
    return (lost + atOnce - 1) / atOnce;
}

bool Works::Repair(const Side& side, const MapObjId& id, int32_t repairs, Purse::Goods paid)
{
    if (!CanWorkOn(side, id, MapObjState::Repairing)) return false;
    // The amount is fixed at the start, but the hit points are read at the end, so damage taken
    // meanwhile still counts. More than the maximum is cut off.
    const auto restore = [restored = repairs * repairedAtOnce](Unit& better) {
        MapObjAttr& attributes = better.state.objAttr;
        attributes.curHp = std::min(attributes.curHp + restored, attributes.maxHp);
    };
    Unit& building = *forces.Find(id);
    Start(building, MapObjState::Repairing, RepairTime, restore, std::move(paid), side.id);
    return true;
}

void Works::Fail(Unit& unit)
{
    // Has to come before End, which destroys the payer and the price. Other work is ended without
    // a report.
    if (Has(unit.state, MapObjState::Repairing) && onFailure)
        onFailure(unit.work->payer, unit.state.id, unit.work->paid);
    End(unit);
}

std::optional<Unit::Work> Works::GiveUp(const Side& side, const MapObjId& id)
{
    Unit* unit = forces.FindOwnOrShared(side, id);
    if (!unit || !unit->work) return {};
    // Moved out before End resets it, so the caller gets payer and price.
    std::optional<Unit::Work> work = std::move(unit->work);
    // Read before End, which makes the unit idle.
    const bool isSite = Has(unit->state, MapObjState::Buiding);
    End(*unit);
    // An unfinished site disappears. A building with no more than one hit point becomes a ruin
    // again, since End has just made it idle.
    if (isSite) {
        forces.SetState(*unit, MapObjState::DEAD);
        forces.TellChange(*unit);
    } else if (unit->state.objAttr.curHp <= 1 && LeavesRuins(unit->state)) {
        forces.SetState(*unit, MapObjState::RUIN);
        forces.TellChange(*unit);
    }
    return work;
}

bool Works::Finish(const Side& side, const MapObjId& id)
{
    Unit* unit = forces.FindOwn(side, id);
    if (!unit || !unit->work) return false;
    // The result isn't brought about here: the next GoOn finds no time left and completes the work
    // in the usual way.
    unit->work->left = 0;
    return true;
}

void Works::Construct(Side& side, int32_t weapon, const Vector2D& place, Purse::Goods paid)
{
    if (!forces.weapons.Get(weapon)) return;
    Unit& site = forces.Add(side, weapon, place);
    // Numbered from the side's own counter, and before Start, which already tells of the site
    // under this id.
    site.state.id.instance = side.nextInstance++;
    // It has a single hit point until it is finished, when it gets all of them at once.
    site.state.objAttr.curHp = 1;
    const auto finish = [this](Unit& done) {
        done.state.objAttr.curHp = done.state.objAttr.maxHp;
        if (onBuilt) onBuilt(done.state);
    };
    Start(site, MapObjState::Buiding, BuildingTime, finish, std::move(paid), side.id);
}

void Works::Rebuild(const Side& side, const MapObjId& id, int32_t weapon, Purse::Goods paid)
{
    Unit* centre = forces.Find(id);
    if (!centre || !forces.weapons.Get(weapon) || centre->work) return;
    const auto finish = [this, weapon](Unit& built) {
        // The level is read when the work is done, so the new centre keeps the one that the old
        // has by then.
        forces.Become(built, weapon, built.state.level);
        if (onImproved) onImproved(built.state);
    };
    Start(*centre, MapObjState::RebuildingToCity, RebuildingTime, finish, std::move(paid), side.id);
}

}
