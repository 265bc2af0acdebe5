/*
 * Sorts the map once into territories, open water, roadsteads, meadows and rough blocks, and then
 * answers questions about places from these lists. The constructor goes through the territories
 * first and the blocks after them, and FindBorders adds which territories touch. The queries
 * change nothing: they look for the nearest entry, or for the block that a place is in. Blocks are
 * counted in columns and rows, places are measured in units of which BlockSide make a block.
 */
#include "standin/battle/field/Ground.h"

#include "config/tables/map.h"
#include "standin/battle/field/Places.h"
#include "standin/battle/field/Unit.h"

#include <algorithm>

namespace standin {

using namespace qv;

constexpr uint8_t Plain = 1, Forest = 2, Bridge = 4, Sea = 5; // of the terrain models

// The block and its neighbours, which are the same at the edge of the map.
template <class Is>
static bool AreAll(const MapDefine& map, int32_t column, int32_t row, Is is)
{
    // The width limits the rows as well: the map is taken to be square.
    const int32_t last = map._width - 1;
    for (int32_t y = std::max(row - 1, 0); y <= std::min(row + 1, last); ++y)
        for (int32_t x = std::max(column - 1, 0); x <= std::min(column + 1, last); ++x)
            if (!is(map._cells[static_cast<size_t>(x + y * map._width)]._mid)) return false;
    return true;
}

// The four blocks that meet at its south-western corner are sea.
static bool IsRoadstead(const MapDefine& map, int32_t column, int32_t row)
{
    const auto isSea = [&](int32_t x, int32_t y) {
        return map._cells[static_cast<size_t>(x + y * map._width)]._mid == Sea;
    };
    return isSea(column, row) && isSea(column - 1, row) && isSea(column, row - 1) && isSea(column - 1, row - 1);
}

Ground::Ground(const MapDataSet& map) : roads(map._map, {Plain, Forest, Bridge}), sea(map._map, {Sea, Bridge})
{
    const auto middle = [](int32_t column, int32_t row) {
        return Vector2D{(static_cast<float>(column) + 0.5f) * BlockSide, (static_cast<float>(row) + 0.5f) * BlockSide};
    };
    for (const int32_t id : map._map._keyPoints) {
        const uint8_t* area = map._subarea.subarea.Get(id);
        const TerDepictInfo* depiction = map._subarea.terDepictInfo.Get(id);
        // The id holds the column in its lowest 14 bits, the row in the next 14 and the kind above
        // them. Column 5, row 3 and kind 1 make 268435456 + 3 * 16384 + 5 = 268484613, and the
        // masks take that apart again.
        territories.push_back({id, area ? *area : 0, middle(id & 0x3FFF, id >> 14 & 0x3FFF), id >> 28 == CityKind,
                               depiction ? depiction->_name : ""});
    }
    for (int32_t row = 0; row < map._map._width; ++row)
        for (int32_t column = 0; column < map._map._width; ++column) {
            // AreAll leaves out neighbours beyond the map, so a sea block at the edge would pass
            // as open on all sides without this.
            const bool isEdge = std::min(row, column) == 0 || std::max(row, column) == map._map._width - 1;
            if (!isEdge && AreAll(map._map, column, row, [](uint8_t model) { return model == Sea; }))
                waters.push_back(middle(column, row));
            // IsRoadstead looks one block back in both directions, which row 0 and column 0 don't
            // have.
            if (std::min(row, column) > 0 && IsRoadstead(map._map, column, row))
                roadsteads.push_back({static_cast<float>(column) * BlockSide, static_cast<float>(row) * BlockSide});
            // A bridge is neither of the two, so it makes its block and the neighbours rough just
            // as sea does.
            if (!AreAll(map._map, column, row, [](uint8_t model) { return model == Plain || model == Forest; }))
                rough.emplace(column, row);
            if (map._map._cells[static_cast<size_t>(column + row * map._map._width)]._mid == Plain)
                meadows.push_back(middle(column, row));
        }
    FindBorders(map._map);
}

void Ground::FindBorders(const MapDefine& map)
{
    const auto add = [&](size_t one, size_t other) {
        const int16_t a = map._ters[one], b = map._ters[other];
        // A negative index means no territory. The lower id goes first, so the set keeps one entry
        // for a pair, from whichever side it is found.
        if (a != b && a >= 0 && b >= 0) borders.insert(std::minmax(map._keyPoints[a], map._keyPoints[b]));
    };
    const auto width = static_cast<size_t>(map._width);
    for (size_t i = 0; i < map._ters.size(); ++i) {
        // Looking only back, to the block before and the row before, meets each pair of neighbours
        // once. With a width of 10, block 20 begins a row, and 19 is the end of the one before,
        // not its neighbour.
        if (i % width > 0) add(i, i - 1);
        if (i >= width) add(i, i - width);
    }
}

int32_t Ground::LandAt(const Vector2D& place) const
{
    // The nearest centre decides, not the blocks that belong to a territory; of equally near ones
    // the first in the list wins.
    const auto distance = [&](const Territory& each) { return Distance(each.place, place); };
    return territories.empty() ? 0 : std::ranges::min_element(territories, {}, distance)->id;
}

int32_t Ground::AreaAt(const Vector2D& place) const
{
    const auto land = std::ranges::find(territories, LandAt(place), &Territory::id);
    return land == territories.end() ? 0 : land->area;
}

bool Ground::IsRough(const Vector2D& place) const
{
    return rough.contains({static_cast<int32_t>(place.x / BlockSide), static_cast<int32_t>(place.y / BlockSide)});
}

// As near to the place as one gets no further than that from one of these.
static Vector2D Within(float reach, const std::vector<Vector2D>& middles, const Vector2D& place)
{
    // Clamps each axis by itself, so the reach is a square: around (100, 100) with reach 20, (150,
    // 90) becomes (120, 90), and a place inside stays as it is.
    const auto within = [&](const Vector2D& middle) {
        return Vector2D{std::clamp(place.x, middle.x - reach, middle.x + reach),
                        std::clamp(place.y, middle.y - reach, middle.y + reach)};
    };
    const auto distance = [&](const Vector2D& middle) { return Distance(within(middle), place); };
    return middles.empty() ? place : within(*std::ranges::min_element(middles, {}, distance));
}

Vector2D Ground::PlaceFor(Branch branch, const Vector2D& place) const
{
    if (branch == Branch::Sea) return WaterAt(place);
    return branch == Branch::Air ? place : roads.Nearest(place);
}

Vector2D Ground::MeadowAt(const Vector2D& place) const
{
    constexpr float Inside = 20; // of a block
    return Within(Inside, meadows, place);
}

Vector2D Ground::WaterAt(const Vector2D& place) const
{
    const auto nearest =
        std::ranges::min_element(waters, {}, [&](const Vector2D& water) { return Distance(water, place); });
    const auto isIn = [&](const Vector2D& water) {
        return std::max(std::abs(water.x - place.x), std::abs(water.y - place.y)) <= BlockSide / 2;
    };
    // The end must be ruled out before isIn dereferences it. Without open water the place comes
    // back unchanged.
    if (nearest == waters.end() || isIn(*nearest)) return place;
    // Half a block around such a corner still lies within the four sea blocks that meet there, so
    // the result is on water.
    return roadsteads.empty() ? *nearest : Within(BlockSide / 2, roadsteads, place);
}

}
