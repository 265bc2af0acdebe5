/*
 * Changes the owners of buildings. Captures wait in a queue until Pass, which hands over the
 * ruined city and the buildings that fall with it; gifts, sharing and giving up go the same way
 * through HandOver. That replaces a unit by a copy with a new id, so pointers to units and old ids
 * are worthless after it. Settle then gives both sides their capitals and city lists and brings
 * the owners of the land up to date.
 */
#include "standin/battle/field/Conquests.h"

#include "protocol/messages/client/view.h"
#include "standin/battle/field/Shields.h"

#include <utility>

namespace standin {

using namespace qv;

void Conquests::Pass()
{
    // The queue is emptied before the work starts, so a capture reported meanwhile waits for the
    // next step. If two armies took the same ruin, the second finds nothing, as its id went with
    // the first handover.
    for (const auto& [by, id] : std::exchange(captured, {})) {
        const Unit* ruin = forces.Find(id);
        // Somebody was quicker, or its owner has raised a shield.
        if (!ruin || !Has(ruin->state, MapObjState::RUIN) || Shields::Covers(*ruin)) continue;
        if (onCapture) onCapture(by, ruin->state);
        // All ids are gathered before anything changes hands: FallsWith compares with the old
        // owner and city, and the first handover makes the ruin pointer invalid.
        std::vector<MapObjId> gains{id};
        for (const Unit& unit : forces.units)
            if (FallsWith(unit, *ruin)) gains.push_back(unit.state.id);
        Side& winner = forces.sides.at(by);
        // An alliance centre goes to the winner's alliance if he has one; without one he keeps it
        // himself.
        const bool isShared = winner.alliance > 0 && ruin->state.objAttr.weaType == Weapon::AllianceCentre;
        Side& heir = isShared ? AllianceOf(winner) : winner;
        for (const MapObjId& gain : gains)
            HandOver(gain, heir);
        Settle(forces.sides.at(id.owner), winner);
    }
}

// Buildings belong to whoever conquers their city.
bool Conquests::FallsWith(const Unit& building, const Unit& city) const
{
    return building.state.id.owner == city.state.id.owner && BranchOf(building.state) == Branch::Building &&
           land.CityOf(building) == city.state.id;
}

void Conquests::Give(Side& side, MapObjId city, int64_t to)
{
    if (!forces.FindOwn(side, city) || side.id == to) return;
    Side& heir = forces.sides.at(to);
    // Set after the handover, which clears it. A giver is remembered only for what goes to an
    // alliance.
    HandOver(city, heir).giver = MapObjId::isGang(to) ? side.id : 0;
    Settle(side, heir);
}

void Conquests::Share(Side& side, const MapObjId& city)
{
    Give(side, city, AllianceOf(side).id);
}

void Conquests::ShareCentres(Side& side)
{
    std::vector<MapObjId> centres;
    for (const Unit& unit : forces.units)
        if (unit.state.id.owner == side.id && unit.state.objAttr.weaType == Weapon::AllianceCentre)
            centres.push_back(unit.state.id);
    for (const MapObjId& centre : centres)
        HandOver(centre, AllianceOf(side));
}

Side& Conquests::AllianceOf(const Side& member)
{
    // The alliance is a side like others, under its own id. Its data are copied from the member
    // each time, so they follow later changes.
    Side& alliance = forces.Join(member.alliance, member.allianceName);
    alliance.area = member.area;
    alliance.alliance = member.alliance;
    alliance.allianceName = member.allianceName;
    alliance.badge = member.badge;
    return alliance;
}

void Conquests::Abandon(Side& side)
{
    // The citadel goes first, or the loop below would destroy it with all else that the side owns.
    Side& raiders = forces.Join(Forces::Raiders, Forces::NameOfRaiders);
    // It belongs to the map, and others want it.
    if (const Unit* citadel = land.Citadel(); citadel && citadel->state.id.owner == side.id)
        HandOver(citadel->state.id, raiders);
    std::vector<MapObjId> villages;
    for (Unit& unit : forces.units) {
        if (unit.state.id.owner != side.id) continue;
        if (unit.state.objAttr.weaType == Weapon::Works) villages.push_back(unit.state.id);
        forces.SetState(unit, MapObjState::DEAD);
        forces.TellChange(unit);
    }
    // Villages are handed over after the loop, since a handover adds and erases units in the list
    // it walks.
    for (const MapObjId& id : villages) {
        Unit& village = HandOver(id, raiders);
        village.state.objAttr.curHp = 1;
        forces.SetState(village, MapObjState::RUIN);
    }
    side.area = 0;
    side.city = {};
    side.shieldEnd = 0;
    land.UpdateOwners();
}

void Conquests::ChooseCapital(Side& side)
{
    const auto cities = land.CitiesOf(side).cities;
    // A capital is kept as long as its id exists. One that was handed over has a new id, so its
    // former owner moves on to the first city he has left.
    if (side.id == Forces::Raiders || forces.Find(side.city) || cities.empty()) return;
    side.city = cities.front()->id;
    side.home = cities.front()->pos;
}

void Conquests::Settle(Side& loser, Side& winner)
{
    ChooseCapital(loser);
    ChooseCapital(winner);
    const SynCityList::Data left = land.CitiesOf(loser);
    if (left.cities.empty() && onLastCity) onLastCity(winner.id, loser.id);
    Forces::Tell<SynCityList>(loser, left);
    Forces::Tell<SynCityList>(winner, land.CitiesOf(winner));
    land.UpdateOwners();
}

// The id is taken by value on purpose: Abandon passes the one inside the citadel's own entry,
// which is erased here. The result holds until the list of units changes again.
Unit& Conquests::HandOver(MapObjId id, Side& to)
{
    // They must come out while the building still has the id that they know as their house.
    for (Unit& unit : forces.units)
        if (unit.house == id) bases.SendOut(unit);
    const EnterAttr& before = forces.Find(id)->state;
    const bool goesOn = Has(before, MapObjState::Buiding) || Has(before, MapObjState::Destroying);
    // Given up before the copy is made, so the new owner doesn't get the work. Building and
    // demolition are left alone and pass on with the copy.
    const auto work = goesOn ? std::nullopt : works.GiveUp(forces.sides.at(id.owner), id);
    Unit won = *forces.Find(id);
    won.state.id = {to.id, to.nextInstance++};
    won.state.campId = to.area;
    won.state._pName = to.name;
    won.state.gangId = to.alliance;
    won.state._gangName = to.allianceName;
    won.state._gangIcon = to.badge;
    MapObjAttr& kind = won.state.objAttr;
    // Ruins stand again with half their strength: 500 of 1000.
    if (Has(won.state, MapObjState::RUIN)) {
        forces.SetState(won, MapObjState::IDLE);
        kind.curHp = kind.maxHp / 2;
    }
    won.officers.clear(); // they are free again
    // Alliances have cities of their own kind.
    if (const auto* weapon = forces.weapons.Get(MapObjId::isGang(to.id) ? Weapon::AllianceCity : Weapon::City);
        weapon && IsCity(won.state))
        forces.Become(won, weapon->id, won.state.level);
    won.giver = 0;
    won.city.reset();
    won.rally = {};
    won.seenBy.clear();
    std::erase_if(forces.units, [&id](const Unit& unit) { return unit.state.id == id; });
    forces.TellAll<DelMapObject>({.leaveList = {id}});
    Unit& gained = forces.units.emplace_back(std::move(won));
    // Comes last, so that the payer is told of the building under its new id.
    if (work && works.onFailure) works.onFailure(work->payer, gained.state.id, work->paid);
    return gained;
}

}
