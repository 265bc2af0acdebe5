/*
 * Lays out a side's buildings along the line between the two home cities, and settles which city a
 * building belongs to. The enemy gets two camps, one of them a ruin, and a centre; another side
 * also gets wounded troops, a village, and engineers with bunkers still to build. New units come
 * in through Add and are mostly handed on by id, so that the next steps look them up again.
 */
#include "protocol/messages/common/kinds.h"
#include "standin/battle/BattleServer.h"

#include <algorithm>
#include <cmath>
#include <limits>

// What stands around the cities and before the front, and what it does.

namespace standin {

using namespace qv;

constexpr int32_t Market = 2025, AllianceCentre = 2307; // of the weapons
constexpr float BuildingTakes = 90;                     // seconds

void Battlefield::Build(Side& side, const Vector2D& opposite)
{
    const Vector2D way{opposite.x - side.home.x, opposite.y - side.home.y};
    const float length = std::hypot(way.x, way.y);
    // So far from a place towards the other city, and to the right.
    const auto from = [&](const Vector2D& place, float ahead, float aside) {
        // With home at (0, 0) and the other city at (100, 0), 10 ahead and -70 aside gives (10,
        // 70). The two cities must not share a place, because their distance is the divisor.
        return Vector2D{place.x + (way.x * ahead + way.y * aside) / length,
                        place.y + (way.y * ahead - way.x * aside) / length};
    };
    // The lines below dereference weapons.Get without asking again, so all kinds are looked up
    // first. If one is missing, the side gets no buildings at all.
    for (const int32_t weapon : {Camp, Works, Market, Bunker, Engineers, AllianceCentre})
        if (!weapons.Get(weapon)) return;
    if (side.id == Enemy) {
        Add(side, *weapons.Get(Camp), from(side.home, 10, -70));
        Unit& ruin = Add(side, *weapons.Get(Camp), from(side.home, 10, 70));
        ruin.state.objAttr.curHp = 1;
        SetState(ruin, MapObjState::RUIN);
        // Behind the city, so that it can't help.
        Add(side, *weapons.Get(AllianceCentre), from(side.home, -110, 0)).state._gangIcon = "gang_Badge_1008";
        return;
    }
    Garrison(side, Add(side, *weapons.Get(Camp), from(side.home, 10, 70)).state.id);
    Add(side, *weapons.Get(Market), from(side.home, -60, 40));
    Add(side, *weapons.Get(Bunker), ground.MeadowAt(from(side.front, 20, -60))).state.objAttr.curHp -= 300;
    SettleVillage(side);
    StartWork(Add(side, *weapons.Get(Camp), from(side.home, 10, -70)), MapObjState::Buiding, BuildingTakes,
              [](Unit&) {});
    const MapObjId engineers = Add(side, *weapons.Get(Engineers), from(side.front, -20, 60)).state.id;
    // Each plan takes its own number from nextJob and names its engineers by id, so they have to
    // be added before the jobs.
    for (const Vector2D& plan : {from(side.front, 20, 60), from(side.front, 50, 20)})
        side.jobs.push_back(
            {.idx = side.nextJob++, .army = engineers, .weapon = Bunker, .place = ground.MeadowAt(plan)});
    Add(side, *weapons.Get(Engineers), from(side.home, 30, 30));
}

// Some troops that have been hurt, in a camp that has been hit.
void Battlefield::Garrison(Side& side, MapObjId camp)
{
    Hurt(camp, 0.16f);
    for (const auto& [weapon, lost] : {std::pair(1003, 0.6f), {1001, 0.3f}, {1001, 0.3f}, {1004, 0.f}})
        if (const CombatWeaponInfo* row = weapons.Get(weapon)) Hurt(PutInto(side, *row, 1, camp).state.id, lost);
}

bool Battlefield::Extend(Side& side)
{
    // Area 0 stands for no area, so such a side can't extend, nor can one whose area has no free
    // city left.
    const Ground::Territory* free = side.area == 0 ? nullptr : FindFreeCity(side.area);
    if (!free) return false;
    Add(side, *weapons.Get(City), free->place).state._name = free->name;
    // This offset follows the axes of the map, not the direction of the enemy as in Build: a city
    // at (300, 200) gets its camp at (370, 210).
    constexpr Vector2D toCamp{70, 10};
    Garrison(side, Add(side, *weapons.Get(Camp), {free->place.x + toCamp.x, free->place.y + toCamp.y}).state.id);
    UpdateOwners();
    return true;
}

MapObjId Battlefield::CityOf(const Unit& building) const
{
    // A city set by GiveTo counts as long as it can still be found. After that the owner's nearest
    // city takes its place, the earlier one in the list if two are equally far, and an owner
    // without cities yields a default id.
    if (building.city && Find(*building.city)) return *building.city;
    MapObjId nearest;
    float least = std::numeric_limits<float>::max();
    for (const auto& city : CitiesOf(sides.at(building.state.id.owner)).cities) {
        const float distance = Distance(city->pos, building.state.curpos);
        if (distance >= least) continue;
        nearest = city->id;
        least = distance;
    }
    return nearest;
}

void Battlefield::GiveTo(const MapObjId& building, const MapObjId& city)
{
    // Nothing changes unless both exist and have the same owner.
    if (Unit* given = Get(building); given && Find(city) && building.owner == city.owner) given->city = city;
}

// The nearest one of the area that nobody has.
void Battlefield::SettleVillage(Side& side)
{
    const Unit* nearest = nullptr;
    const auto distance = [&side](const Vector2D& place) { return Distance(place, side.home); };
    for (const Ground::Territory& land : ground.territories) {
        // A village is free when a ruin of the kind Works stands exactly on the territory's place.
        const auto village = std::ranges::find_if(units, [&land](const Unit& unit) {
            return unit.state.objAttr.weaType == Works && unit.state.curpos == land.place &&
                   Has(unit.state, MapObjState::RUIN);
        });
        if (land.area != side.area || village == units.end()) continue;
        if (!nearest || distance(land.place) < distance(nearest->state.curpos)) nearest = &*village;
    }
    if (!nearest) return;
    ChangeHands(nearest->state.id, side);
    // Renew gets whatever unit is last, so this counts on ChangeHands leaving the village at the
    // end of units. Nothing may be added between the two calls.
    Renew(units.back().state.id);
}

}
