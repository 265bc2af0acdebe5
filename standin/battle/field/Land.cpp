/*
 * Derives from the units who has which city and territory, and tells everybody when an owner
 * changes. CityAt and WorksAt search the units on each call, and Owners and Holders build on them,
 * so the answers follow the units without upkeep. Only the last result of Owners is kept, and
 * changes go unannounced until UpdateOwners compares it with a new one. Officers work through
 * Forces: first Become for the new strength, then TellChange to send it.
 */
#include "standin/battle/field/Land.h"

#include "protocol/messages/client/territory.h"
#include "standin/battle/field/Places.h"

#include <algorithm>
#include <limits>

namespace standin {

using namespace qv;
using qvio::Share;

// Goes by the kind alone, so a dead one counts too; CityAt asks for DEAD besides.
bool IsCity(const EnterAttr& object)
{
    constexpr int32_t Cities[] = {Weapon::City, Weapon::AllianceCity, Weapon::Wonder, Weapon::Stronghold};
    return std::ranges::count(Cities, object.objAttr.weaType) > 0;
}

// --- Places to begin

std::map<int32_t, std::pair<int32_t, int32_t>> Land::Areas() const
{
    std::map<int32_t, std::pair<int32_t, int32_t>> areas;
    for (const Ground::Territory& each : ground.territories)
        if (each.isCity && each.area != 0) {
            // An area with three places for cities, one of them taken, ends up as {3, 2}: the
            // first number counts all, the second those that CityAt finds empty.
            areas[each.area].first++;
            areas[each.area].second += !CityAt(each);
        }
    return areas;
}

const Ground::Territory* Land::FindFreeCity(int32_t area) const
{
    for (const Ground::Territory& each : ground.territories)
        if (each.isCity && each.area != 0 && (area == 0 || each.area == area) && !CityAt(each)) return &each;
    return nullptr;
}

int32_t Land::AreaOf(int64_t alliance) const
{
    // One member with an area is enough to speak for the alliance. Alliance 0 is none and must not
    // match the sides that have none.
    for (const auto& [id, side] : forces.sides)
        if (alliance > 0 && side.alliance == alliance && side.area != 0) return side.area;
    return 0;
}

Vector2D Land::Front(const Side& side) const
{
    if (side.area != 0 || ground.territories.empty()) return side.front;
    return ground.territories.front().place;
}

// --- Cities

const Unit* Land::CityAt(const Ground::Territory& territory) const
{
    const auto found = std::ranges::find_if(forces.units, [&](const Unit& unit) {
        // Leaving out the dead makes the place free again for FindFreeCity as soon as its city has
        // fallen.
        return IsCity(unit.state) && !Has(unit.state, MapObjState::DEAD) &&
               Distance(unit.state.curpos, territory.place) < 1;
    });
    return found == forces.units.end() ? nullptr : &*found;
}

const Unit* Land::Citadel() const
{
    // Only the first such territory is looked at; if nothing stands there, the result is null.
    for (const Ground::Territory& each : ground.territories)
        if (each.isCity && each.area == 0) return CityAt(each);
    return nullptr;
}

SynCityList::Data Land::CitiesOf(const Side& side) const
{
    SynCityList::Data list{.roleId = side.id, .born = side.isBorn || side.area != 0};
    for (const Unit& unit : forces.units)
        if (unit.state.id.owner == side.id && unit.state.objAttr.weaType == Weapon::City &&
            !Has(unit.state, MapObjState::DEAD))
            list.cities.push_back(
                Share(CityAttr{unit.state.id, unit.state.objAttr.weaType, unit.state.curpos, unit.state._name}));
    return list;
}

MapObjId Land::CityOf(const Unit& building) const
{
    // A decision made by GiveTo holds only while that city is among the units; after that the
    // nearest one counts again. An owner without cities gets a default id.
    if (building.city && forces.Find(*building.city)) return *building.city;
    MapObjId nearest;
    float least = std::numeric_limits<float>::max();
    for (const auto& city : CitiesOf(forces.OwnerOf(building)).cities) {
        const float distance = Distance(city->pos, building.state.curpos);
        if (distance >= least) continue;
        nearest = city->id;
        least = distance;
    }
    return nearest;
}

Depot* Land::DepotAt(const MapObjId& building)
{
    Unit* unit = forces.Find(building);
    // One step is enough: what has no depot itself uses that of its city, and if that has none
    // either, there is none.
    if (unit && !unit->depot) unit = forces.Find(CityOf(*unit));
    return unit && unit->depot ? &*unit->depot : nullptr;
}

bool Land::GiveTo(const Side& side, const MapObjId& building, const MapObjId& city)
{
    Unit *given = forces.FindOwn(side, building), *to = forces.FindOwn(side, city);
    if (!given || !to || IsTroop(given->state) || to->state.objAttr.weaType != Weapon::City) return false;
    given->city = city;
    return true;
}

bool Land::SendOfficer(const Side& side, const MapObjId& city, const qvio::Shared<GangOfficer>& officer)
{
    constexpr size_t Places = 2;
    Unit* to = side.alliance > 0 && city.owner == side.alliance ? forces.Find(city) : nullptr;
    if (!to || !IsCity(to->state) || to->officers.size() >= Places) return false;
    // Kept by side, so a city has at most one officer of each member.
    to->officers[side.id] = officer;
    // The first officer raises a maximum of 1000 to 1100, and Become keeps the share, so 500 turns
    // into 550. It must run before TellChange, which sends the state as it is then.
    forces.Become(*to, to->state.objAttr.weaType, to->state.level);
    forces.TellChange(*to);
    return true;
}

void Land::RecallOfficer(const Side& side)
{
    for (Unit& unit : forces.units) {
        // Units without an officer of this side are neither refitted nor sent.
        if (unit.officers.erase(side.id) == 0) continue;
        forces.Become(unit, unit.state.objAttr.weaType, unit.state.level);
        forces.TellChange(unit);
    }
}

void Land::SetEmblem(Side& side, int32_t emblem)
{
    // Stored with the side as well, because Become reads it from there for cities that are added
    // later.
    side.emblem = emblem;
    for (Unit& unit : forces.units)
        if (unit.state.id.owner == side.id && unit.state.objAttr.weaType == Weapon::City) {
            unit.state.cityLogoIconId = emblem;
            forces.TellChange(unit);
        }
}

// --- Owners

const Unit* Land::WorksAt(const Ground::Territory& territory) const
{
    if (territory.isCity) return nullptr;
    const auto works = std::ranges::find_if(forces.units, [&](const Unit& unit) {
        // The place must match exactly, while CityAt allows a distance below 1.
        return unit.state.objAttr.weaType == Weapon::Works && unit.state.curpos == territory.place;
    });
    return works == forces.units.end() ? nullptr : &*works;
}

// Whoever has taken the works of a territory, or has the nearest city of the same area.
qvio::Map<int32_t, int64_t> Land::Owners() const
{
    qvio::Map<int32_t, int64_t> all;
    for (const Ground::Territory& land : ground.territories) {
        float least = std::numeric_limits<float>::max();
        all[land.id] = 0;
        for (const Ground::Territory& each : ground.territories) {
            const float distance = Distance(each.place, land.place);
            // CityAt searches all units, so it is asked last, and only for a nearer place in the
            // same area. With cities of owner 7 at distance 30 and owner 9 at 50, the land goes to
            // 7; a city's own place has distance 0 and wins.
            const Unit* city = each.area == land.area && distance < least ? CityAt(each) : nullptr;
            if (!city) continue;
            least = distance;
            all[land.id] = city->state.id.owner;
        }
        const Unit* works = WorksAt(land);
        // Works outweigh the nearest city, except in the hands of raiders: then the land stays
        // with that city's owner.
        if (works && works->state.id.owner != Forces::Raiders) all[land.id] = works->state.id.owner;
    }
    return all;
}

qvio::Map<int32_t, int64_t> Land::Holders() const
{
    qvio::Map<int32_t, int64_t> all = Owners();
    for (const Ground::Territory& land : ground.territories) {
        if (const Unit* works = WorksAt(land)) all[land.id] = works->state.id.owner;
        // Owners gives an empty city place to the nearest city of its area, which would hide that
        // somebody can still begin there, so it is set back to 0.
        if (land.isCity && !CityAt(land)) all[land.id] = 0;
    }
    return all;
}

void Land::UpdateOwners()
{
    // The new owners are in place before anybody is told, so onNewOwners already finds them in
    // KnownOwners.
    const auto before = std::exchange(owners, Owners());
    for (const auto& [id, owner] : owners) {
        const int64_t* old = before.Get(id);
        // A territory without an earlier entry isn't news, so the first update sends nothing.
        if (!old || *old == owner) continue;
        TerritoryChanged::Data change{.id = id, .oldOwnerId = *old, .newOwnerId = owner};
        if (const auto side = forces.sides.find(owner); side != forces.sides.end()) {
            change.newOwnerGangId = side->second.alliance;
            change.newOwnerCampId = side->second.area;
        }
        forces.TellAll<TerritoryChanged>(change);
    }
    // Called after each update, even when no owner has changed.
    if (onNewOwners) onNewOwners();
}

}
