/*
 * Sorts the map's blocks into lists and places the ships and planes that a side begins with. The
 * constructor of Ground goes over the map once; IsRough and WaterAt then answer from what it has
 * stored. Launch takes places for ships from the same waters, so Ground must be filled before. The
 * side called Enemy gets a single warship on patrol, any other a bomber, a loaded transport and
 * three ships.
 */
#include "config/tables/map.h"
#include "standin/battle/Battlefield.h"

#include <algorithm>
#include <cmath>

// What swims and flies.

namespace standin {

using namespace qv;

constexpr int32_t Infantry = 1001, Fighter = 1101, Bomber = 1102, Transport = 1103, Warship = 1201, Submarine = 1202,
                  Carrier = 1203;
constexpr float BlockSide = 64;
constexpr uint8_t Plain = 1, Forest = 2, Sea = 5; // of the terrain models
constexpr float Apart = 170;

// The block and its neighbours, which are the same at the edge of the map.
template <class Is>
static bool AreAll(const MapDefine& map, int32_t column, int32_t row, Is is)
{
    // One number serves for rows and columns, as the map is taken to be square.
    const int32_t last = map._width - 1;
    for (int32_t y = std::max(row - 1, 0); y <= std::min(row + 1, last); ++y)
        for (int32_t x = std::max(column - 1, 0); x <= std::min(column + 1, last); ++x)
            if (!is(map._cells[static_cast<size_t>(x + y * map._width)]._mid)) return false;
    return true;
}

Battlefield::Ground::Ground(const MapDataSet& map)
{
    const auto middle = [](int32_t column, int32_t row) {
        return Vector2D{(static_cast<float>(column) + 0.5f) * BlockSide, (static_cast<float>(row) + 0.5f) * BlockSide};
    };
    for (const int32_t id : map._map._keyPoints) {
        // Either row may be missing; the territory then has area 0 or an empty name.
        const uint8_t* area = map._subarea.subarea.Get(id);
        const TerDepictInfo* depiction = map._subarea.terDepictInfo.Get(id);
        // The id holds the column in its lowest 14 bits, the row in the next 14 and the kind from
        // bit 28 on. In 49157 = 3 * 16384 + 5 that is column 5, row 3, with its middle at (352,
        // 224).
        territories.push_back({id, area ? *area : 0, middle(id & 0x3FFF, id >> 14 & 0x3FFF), id >> 28 == CityKind,
                               depiction ? depiction->_name : ""});
    }
    for (int32_t row = 0; row < map._map._width; ++row)
        for (int32_t column = 0; column < map._map._width; ++column) {
            // AreAll skips neighbours beyond the map, so a block of sea at the edge could pass
            // with fewer of them. Such blocks are kept out of the waters.
            const bool isEdge = std::min(row, column) == 0 || std::max(row, column) == map._map._width - 1;
            if (!isEdge && AreAll(map._map, column, row, [](uint8_t model) { return model == Sea; }))
                waters.push_back(middle(column, row));
            // One neighbour that is neither plain nor forest is enough, so a plain block on the
            // shore is rough, too. It still counts as a meadow, for which only the block itself
            // matters.
            if (!AreAll(map._map, column, row, [](uint8_t model) { return model == Plain || model == Forest; }))
                rough.emplace(column, row);
            if (map._map._cells[static_cast<size_t>(column + row * map._map._width)]._mid == Plain)
                meadows.push_back(middle(column, row));
        }
    FindBorders(map._map);
}

bool Battlefield::Ground::IsRough(const Vector2D& place) const
{
    // Cut down to whole blocks, the same pairs that the constructor stored: x = 130 is in column
    // 2.
    return rough.contains({static_cast<int32_t>(place.x / BlockSide), static_cast<int32_t>(place.y / BlockSide)});
}

Vector2D Battlefield::Ground::WaterAt(const Vector2D& place) const
{
    const auto nearest =
        std::ranges::min_element(waters, {}, [&](const Vector2D& water) { return Distance(water, place); });
    // Up to 32 from the middle both ways, which is the whole block and not a circle.
    const auto isIn = [&](const Vector2D& water) {
        return std::max(std::abs(water.x - place.x), std::abs(water.y - place.y)) <= BlockSide / 2;
    };
    // A place already on open water stays as it is, any other moves to the middle of the nearest
    // such block. Without any water it stays, too, and the test for that must come before the
    // iterator is read.
    return nearest == waters.end() || isIn(*nearest) ? place : *nearest;
}

// Two companies that it can put down.
void Battlefield::Embark(Side& side, MapObjId carrier)
{
    for (int company = 0; company < 2; company++)
        PutInto(side, *weapons.Get(Infantry), 1, carrier);
}

void Battlefield::Launch(Side& side, const Vector2D& opposite)
{
    // All rows are tested before the first unit is added. The calls below can then use them
    // without asking, and no side is left with half a fleet.
    for (const int32_t weapon : {Infantry, Fighter, Bomber, Transport, Warship, Submarine, Carrier})
        if (!weapons.Get(weapon)) return;
    const Vector2D between{(side.home.x + opposite.x) / 2, (side.home.y + opposite.y) / 2};
    // A copy, because it is sorted for this side while the ground keeps its own order.
    std::vector<Vector2D> waters = ground.waters;
    std::ranges::sort(waters, {}, [&](const Vector2D& water) { return Distance(water, between); });
    if (side.id == Enemy) {
        // The water nearest to the middle between the homes that is more than 170 from the very
        // nearest, where the other fleet looks first. With no water at all nothing is found
        // either.
        const auto far =
            std::ranges::find_if(waters, [&](auto& water) { return Distance(water, waters.front()) > Apart; });
        if (far == waters.end()) return;
        Unit& patrol = Add(side, *weapons.Get(Warship), *far);
        patrol.beat = {far->x + 30, far->y - 30};
        return;
    }
    Add(side, *weapons.Get(Bomber), {side.front.x + 170, side.front.y + 80});
    // Flies from the city to the front and back, and drops supplies on its way.
    Unit& transport = Add(side, *weapons.Get(Transport), {side.home.x - 60, side.home.y});
    transport.beat = {side.front.x - 140, side.front.y};
    Embark(side, transport.state.id);

    // The planes added above count as well, since this is asked only after they are there.
    const auto isFree = [this](const Vector2D& water) {
        return std::ranges::none_of(units, [&](auto& unit) { return Distance(unit.state.curpos, water) < BlockSide; });
    };
    const auto bay = std::ranges::find_if(waters, isFree);
    // Without a free place there are no ships, but the planes stay.
    if (bay == waters.end()) return;
    Add(side, *weapons.Get(Warship), *bay).state.orientation = {1, -0.4f};
    // The shift of 34 reaches 2 beyond the block, whose half is 32. That is still sea, because all
    // neighbours of a block in this list are.
    Add(side, *weapons.Get(Submarine), {bay->x + 34, bay->y + 16}).state.orientation = {1, -0.4f};
    Unit& carrier = Add(side, *weapons.Get(Carrier), {bay->x - 8, bay->y + 34});
    carrier.state.orientation = {1, -0.4f};
    // Copied, so that the reference isn't needed any more once the planes and companies are added.
    const MapObjId deck = carrier.state.id;
    for (int planes = 0; planes < 2; planes++)
        PutInto(side, *weapons.Get(Fighter), 1, deck);
    Embark(side, deck);
}

}
