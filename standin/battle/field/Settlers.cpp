/*
 * Sets up what stands on the map at the start and when a side joins. Begin brings in the enemy and
 * the raiders, who get the cities of area 0 and the ruined villages. Settle claims a free city and
 * then lays out troops, buildings and ships along the line from there to the nearest city of
 * another area. These steps share side.home and side.front, so they must run in that order.
 * Villages have to be there before a player settles, since TakeVillage hands over one that the
 * raiders hold.
 */
#include "standin/battle/field/Settlers.h"

#include "standin/battle/field/Places.h"
#include "standin/world/Enemies.h"

#include <algorithm>
#include <span>

namespace standin {

using namespace qv;

constexpr float FromCity = 90; // to the reserve

// The city starts with a new depot. Land without a name leaves the city the one it got from Add.
Unit& Settlers::Found(Side& side, const Ground::Territory& land)
{
    Unit& city = forces.Add(side, Weapon::City, land.place);
    if (!land.name.empty()) city.state._name = land.name;
    city.depot.emplace();
    return city;
}

// Callers use it to leave out a whole group when one of its kinds isn't known, rather than set up
// half of it.
bool Settlers::Knows(std::initializer_list<int32_t> weapons) const
{
    return std::ranges::all_of(weapons, [this](int32_t weapon) { return forces.weapons.Get(weapon); });
}

void Settlers::Begin()
{
    Side& enemy = forces.Join(Forces::Enemy, "Marshal Oduya");
    // The 64-bit literal is needed, as an int can't be shifted by 60.
    enemy.alliance = (int64_t{2} << 60) + 1000000;
    enemy.allianceName = Enemies::Everywhere;
    enemy.badge = "gang_Badge_1008";
    const auto areas = land.Areas();
    // The enemy takes the last of the areas; 0 leaves the choice to Settle.
    Settle(enemy, areas.empty() ? 0 : areas.rbegin()->first);
    Side& raiders = forces.Join(Forces::Raiders, Forces::NameOfRaiders);
    for (const Ground::Territory& each : ground.territories)
        if (each.isCity && each.area == 0) Found(raiders, each);
    AbandonVillages();
}

bool Settlers::Settle(Side& side, int32_t area)
{
    // An area other than 0 means that the side has settled already, so this works once for each
    // side until its area is reset.
    if (side.area != 0) return false;
    const Ground::Territory* free = land.FindFreeCity(area);
    if (Side& enemy = forces.Join(Forces::Enemy, "");
        !free && area == 0 && enemy.area != 0 && forces.Find(enemy.city)) {
        // Nobody plays him: the last player has his place. He holds the citadel from then on, unless a player does, so
        // that allies still have somebody to beat.
        conquests.Abandon(enemy);
        // Has to look again, as it was Abandon that gave up the enemy's city. This happens just
        // for players who leave the choice of area open; a full area that was asked for is refused
        // below.
        free = land.FindFreeCity(area);
        if (const Unit* citadel = land.Citadel())
            conquests.Give(forces.Join(Forces::Raiders, Forces::NameOfRaiders), citadel->state.id, enemy.id);
    }
    if (!free) return false;
    side.area = free->area;
    side.home = side.front = free->place;
    // The nearest city of another area is what its troops look at.
    const Ground::Territory* opposite = nullptr;
    // Cities of area 0 belong to no player's area, so troops don't line up against them.
    for (const Ground::Territory& each : ground.territories)
        if (each.isCity && each.area != side.area && each.area != 0 &&
            (!opposite || Distance(each.place, side.home) < Distance(opposite->place, side.home)))
            opposite = &each;
    // With no other city, a point 1000 further along y gives the direction. It must differ from
    // home, because the steps below divide by the distance to it.
    const Vector2D ahead = opposite ? opposite->place : side.home + Vector2D{0, 1000};
    side.city = Found(side, *free).state.id;
    // A few tanks are enough for old walls.
    if (side.id == Forces::Enemy) bases.Hurt(side.city, 0.85f);
    // Comes first, as it sets side.front, which Build and Launch place things around.
    PlaceTroops(side, ahead);
    Build(side, ahead);
    Launch(side, ahead);
    // After the new city has been added, so that it is counted.
    land.UpdateOwners();
    return true;
}

// Needs a side that has settled. Its home, front and first city stay as they are, so later troops
// still line up from there.
bool Settlers::Extend(Side& side)
{
    const Ground::Territory* free = side.area == 0 ? nullptr : land.FindFreeCity(side.area);
    if (!free) return false;
    Found(side, *free);
    Garrison(side, forces.Add(side, Weapon::Camp, free->place + Vector2D{70, 10}).state.id);
    land.UpdateOwners();
    return true;
}

// --- Troops

// It has come a long way: it is tired, and has used half of its supplies, or nearly all.
static void Wear(Unit& unit)
{
    constexpr int32_t Tired = 55; // of a hundred
    // Chosen by id, so about every third unit is nearly out: of 80 fuel it keeps 10, the others
    // 40.
    const int32_t part = unit.state.id.instance % 3 == 0 ? 8 : 2;
    unit.state.objAttr.morale = std::min(unit.state.objAttr.morale, Tired);
    unit.supplies = {unit.supplies.food / part, unit.supplies.fuel / part, unit.supplies.bullets / part};
}

void Settlers::PlaceTroops(Side& side, const Vector2D& opposite)
{
    using W = Weapon;
    // The order matters: the first three of each list form the front row, and the rest stand
    // behind them.
    static constexpr int32_t Vanguard[] = {W::ScoutCar, W::Tank, W::Tank, W::Tank, W::Infantry, W::Infantry},
                             Reserve[] = {W::Infantry, W::Infantry, W::Artillery, W::Artillery, W::Truck, W::Fighter},
                             // Whoever brings his troops together wins.
        Outposts[] = {W::Tank, W::ScoutCar, W::Infantry, W::Infantry, W::Infantry},
                             Guards[] = {W::Tank, W::Infantry, W::Infantry, W::Artillery, W::Truck};
    constexpr int Columns = 3;
    constexpr float InSight = 56; // of the scout car in a vanguard, and too far to shoot
    constexpr float Beat = 70;    // of a patrol

    const bool isEnemy = side.id == Forces::Enemy;
    const float distance = Distance(opposite, side.home);
    const Vector2D ahead = (opposite - side.home) * (1 / distance), aside{ahead.y, -ahead.x};
    // If the two home cities face each other 1000 apart, a player's vanguard stands at 300, and
    // the enemy's at 700 - 56 = 644 from its own home, which is 356 from the player's. So 56 lies
    // between them.
    float vanguard = isEnemy ? 0.7f * distance - InSight : 0.3f * distance;
    // Falls back a row at a time from rough ground, but stops at 156 or less from home. The last
    // step begins above that, so the vanguard stays more than 134 out, ahead of the reserve at 90.
    while (vanguard > FromCity + 3 * Gap && ground.IsRough(side.home + ahead * vanguard))
        vanguard -= Gap;
    side.front = side.home + ahead * vanguard;
    const auto form = [&](std::span<const int32_t> troops, float distance, bool patrols) {
        for (size_t i = 0; i < troops.size(); ++i) {
            // Columns run from -1 to 1 around the middle line, and rows go back towards home. The
            // fifth unit, index 4, gets column 0 and row 1.
            const float column = static_cast<float>(i % Columns) - 1, row = static_cast<float>(i / Columns);
            const Vector2D place = side.home + ahead * (distance - row * Gap) + aside * (column * Gap);
            Unit& unit = forces.Add(side, troops[i], place);
            unit.state.orientation = ahead;
            Wear(unit);
            // The front row stays put, and those behind it walk 70 to the side.
            if (patrols && row > 0) unit.beat = place + aside * Beat;
            // They have held out for long.
            if (isEnemy) bases.Hurt(unit.state.id, 0.6f);
        }
    };
    // The lists differ in length, so one of them is named as a span to give both branches the same
    // type.
    form(isEnemy ? std::span<const int32_t>(Guards) : Reserve, FromCity, false);
    form(isEnemy ? std::span<const int32_t>(Outposts) : Vanguard, vanguard, isEnemy);
}

// Some that have been hurt, in a camp that has been hit.
void Settlers::Garrison(Side& side, MapObjId camp)
{
    bases.Hurt(camp, 0.16f);
    // The second number is what each is hurt by after it has been put into the camp; the artillery
    // gets away with 0.
    for (const auto& [weapon, lost] :
         {std::pair(Weapon::Tank, 0.6f), {Weapon::Infantry, 0.3f}, {Weapon::Infantry, 0.3f}, {Weapon::Artillery, 0.f}})
        bases.Hurt(bases.PutInto(side, weapon, 1, camp).state.id, lost);
}

void Settlers::Launch(Side& side, const Vector2D& opposite)
{
    constexpr float Apart = 170, Wide = 64;
    // Aircraft and ships come together or not at all.
    if (!Knows({Weapon::Infantry, Weapon::Fighter, Weapon::Bomber, Weapon::Transport, Weapon::Warship,
                Weapon::Submarine, Weapon::Carrier}))
        return;
    const Vector2D between = (side.home + opposite) * 0.5f;
    std::vector<Vector2D> waters = ground.waters;
    // Sorts a copy, from the middle between the two homes outwards, so that the searches below
    // find the most central water first.
    std::ranges::sort(waters, {}, [&](const Vector2D& water) { return Distance(water, between); });
    if (side.id == Forces::Enemy) {
        // The enemy keeps more than 170 away from the most central water. With no waters at all
        // the test isn't run, so front() isn't called on an empty list.
        const auto far =
            std::ranges::find_if(waters, [&](auto& water) { return Distance(water, waters.front()) > Apart; });
        if (far != waters.end()) forces.Add(side, Weapon::Warship, *far).beat = *far + Vector2D{30, -30};
        return;
    }
    forces.Add(side, Weapon::Bomber, side.front + Vector2D{170, 80});
    // Flies from the city to the front and back, and drops supplies on its way.
    Unit& transport = forces.Add(side, Weapon::Transport, side.home - Vector2D{60, 0});
    transport.beat = side.front - Vector2D{140, 0};
    Embark(side, transport.state.id);

    // Units of every side count, so ships don't end up on top of others that came earlier.
    const auto isFree = [this](const Vector2D& water) {
        return std::ranges::none_of(forces.units,
                                    [&](auto& unit) { return Distance(unit.state.curpos, water) < Wide; });
    };
    const auto bay = std::ranges::find_if(waters, isFree);
    // Without free water the bomber and the transport remain, and the ships are left out.
    if (bay == waters.end()) return;
    MapObjId carrier;
    for (const auto& [weapon, place] :
         {std::pair(Weapon::Warship, Vector2D{}), {Weapon::Submarine, {56, 24}}, {Weapon::Carrier, {-14, 54}}}) {
        Unit& ship = forces.Add(side, weapon, *bay + place);
        ship.state.orientation = {1, -0.4f};
        // Overwritten in each round, so the carrier has to be last in the list: the fighters and
        // infantry below go into whatever ship came last.
        carrier = ship.state.id;
    }
    for (int planes = 0; planes < 2; planes++)
        bases.PutInto(side, Weapon::Fighter, 1, carrier);
    Embark(side, carrier);
}

// Two companies that it can put down.
void Settlers::Embark(Side& side, MapObjId carrier)
{
    // Serves the transport aircraft and the ship alike.
    for (int company = 0; company < 2; company++)
        bases.PutInto(side, Weapon::Infantry, 1, carrier);
}

// --- Buildings

void Settlers::Build(Side& side, const Vector2D& opposite)
{
    if (!Knows(
            {Weapon::Camp, Weapon::Works, Weapon::Market, Weapon::Bunker, Weapon::Engineers, Weapon::AllianceCentre}))
        return;
    // Points of this kind are given as so far forth and so far to the right of the line to the
    // opposite city; negative numbers mean behind and to the left.
    const Vector2D way = opposite - side.home, ahead = way * (1 / Length(way)), right{ahead.y, -ahead.x};
    const auto from = [&](const Vector2D& place, float forth, float aside) {
        return place + ahead * forth + right * aside;
    };
    if (side.id == Forces::Enemy) {
        forces.Add(side, Weapon::Camp, from(side.home, 10, -70));
        Unit& ruin = forces.Add(side, Weapon::Camp, from(side.home, 10, 70));
        // Health of 1 goes with the ruined state, as in AbandonVillages.
        ruin.state.objAttr.curHp = 1;
        forces.SetState(ruin, MapObjState::RUIN);
        // Behind the city, so that it can't help.
        forces.Add(side, Weapon::AllianceCentre, from(side.home, -110, 0));
        return;
    }
    constexpr float BuildingTakes = 90; // seconds
    Garrison(side, forces.Add(side, Weapon::Camp, from(side.home, 0, 70)).state.id);
    forces.Add(side, Weapon::Market, from(side.home, -60, 40));
    // Moved to a meadow near the point 20 ahead of the front and 60 to its left, and it starts
    // with 300 health missing.
    forces.Add(side, Weapon::Bunker, ground.MeadowAt(from(side.front, 20, -60))).state.objAttr.curHp -= 300;
    // Relies on the area and home that Settle has stored by now.
    TakeVillage(side);
    // This second camp is still being built for 90 seconds, and the empty function adds nothing at
    // the end.
    works.Start(forces.Add(side, Weapon::Camp, from(side.home, 0, -70)), MapObjState::Buiding, BuildingTakes,
                [](Unit&) {});
    forces.Add(side, Weapon::Engineers, from(side.front, -20, 60));
    forces.Add(side, Weapon::Engineers, from(side.home, 30, 30));
}

// On all other land they lie in ruins, for whoever comes first.
void Settlers::AbandonVillages()
{
    if (!Knows({Weapon::Works})) return;
    Side& raiders = forces.Join(Forces::Raiders, Forces::NameOfRaiders);
    for (const Ground::Territory& each : ground.territories) {
        if (each.isCity) continue;
        // Has to stand exactly at the territory's place, because TakeVillage finds it by comparing
        // positions.
        Unit& village = forces.Add(raiders, Weapon::Works, each.place);
        if (!each.name.empty()) village.state._name = each.name;
        village.state.objAttr.curHp = 1;
        forces.SetState(village, MapObjState::RUIN);
    }
}

// Villages that a player has taken keep their health and state, as the owner is checked.
void Settlers::FortifyVillages()
{
    for (Unit& unit : forces.units) {
        if (unit.state.objAttr.weaType != Weapon::Works || unit.state.id.owner != Forces::Raiders) continue;
        unit.state.objAttr.curHp = unit.state.objAttr.maxHp;
        forces.SetState(unit, MapObjState::IDLE);
    }
}

void Settlers::TakeVillage(Side& side)
{
    const Unit* nearest = nullptr;
    const auto distance = [&side](const Vector2D& place) { return Distance(place, side.home); };
    for (const Ground::Territory& each : ground.territories) {
        const auto village = std::ranges::find_if(forces.units, [&each](const Unit& unit) {
            return unit.state.objAttr.weaType == Weapon::Works && unit.state.curpos == each.place &&
                   unit.state.id.owner == Forces::Raiders;
        });
        // The area must match, and a village of the raiders must still stand there. The check
        // against end() has to come before the iterator is used below.
        if (each.area != side.area || village == forces.units.end()) continue;
        if (!nearest || distance(each.place) < distance(nearest->state.curpos)) nearest = &*village;
    }
    // With no such village in the area the side simply goes without.
    if (!nearest) return;
    // The health is set on the unit that HandOver gives back, and nearest isn't used after that
    // call.
    MapObjAttr& village = conquests.HandOver(nearest->state.id, side).state.objAttr;
    village.curHp = village.maxHp;
}

}
