/*
 * Finds open water on the map and places the aircraft and ships. FindWaters lists the centres of
 * fitting blocks, nearest to a given place first, and Launch relies on that order when it takes
 * the first as the bay. The aircraft come before the test for water, so a dry map still has them.
 */
#include "config/tables/map.h"
#include "standin/Battlefield.h"

#include <algorithm>
#include <cmath>

// What swims and flies.

namespace standin {

using namespace qv;

constexpr int32_t Bomber = 1102, Transport = 1103, Warship = 1201, Submarine = 1202;
constexpr float BlockSide = 64;
constexpr uint8_t Sea = 5; // of the terrain models
constexpr float Apart = 170;

static float Distance(const Vector2D& a, const Vector2D& b)
{
    return std::hypot(a.x - b.x, a.y - b.y);
}

static bool IsOpenWater(const MapDefine& map, int32_t column, int32_t row)
{
    // Looks at the block and its eight neighbours. The block must not lie on the map's edge, or
    // the index would leave the row or the map.
    for (int32_t y = row - 1; y <= row + 1; ++y)
        for (int32_t x = column - 1; x <= column + 1; ++x)
            if (map._cells[static_cast<size_t>(x + y * map._width)]._mid != Sea) return false;
    return true;
}

std::vector<Vector2D> Battlefield::FindWaters(const MapDefine& map, const Vector2D& place)
{
    std::vector<Vector2D> waters;
    // The outermost blocks are skipped for IsOpenWater's sake. The width bounds the rows too, so
    // the map is taken as square. Column 3 has its centre at 3.5 * 64 = 224.
    for (int32_t row = 1; row < map._width - 1; ++row)
        for (int32_t column = 1; column < map._width - 1; ++column)
            if (IsOpenWater(map, column, row))
                waters.push_back(
                    {(static_cast<float>(column) + 0.5f) * BlockSide, (static_cast<float>(row) + 0.5f) * BlockSide});
    std::ranges::sort(waters, {}, [&](const Vector2D& water) { return Distance(water, place); });
    return waters;
}

void Battlefield::Launch(const Cities& cities, const TCombatWeaponInfo& weapons)
{
    // Either all four weapons are in the table or nothing is launched.
    for (const int32_t weapon : {Bomber, Transport, Warship, Submarine})
        if (!weapons.Get(weapon)) return;
    Add(playerId, *weapons.Get(Bomber), {front.x + 170, front.y + 80});
    // Flies from the city to the front and back, and drops supplies on its way.
    Unit& transport = Add(playerId, *weapons.Get(Transport), {cities.own.x - 60, cities.own.y});
    transport.beat = {front.x - 140, front.y};

    if (cities.waters.empty()) return;
    const Vector2D& bay = cities.waters.front();
    Add(playerId, *weapons.Get(Warship), bay).state.orientation = {1, -0.4f};
    Add(playerId, *weapons.Get(Submarine), {bay.x + 34, bay.y + 16}).state.orientation = {1, -0.4f};
    // In a straight line this means at least three blocks, 192, since two are just 128.
    const auto far = std::ranges::find_if(cities.waters, [&](auto& water) { return Distance(water, bay) > Apart; });
    if (far == cities.waters.end()) return;
    Unit& patrol = Add(Enemy, *weapons.Get(Warship), *far);
    patrol.beat = {far->x + 30, far->y - 30};
}

}
