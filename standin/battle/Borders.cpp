/*
 * Finds which lands of a map touch and answers from that whether a side may attack a building.
 * FindBorders fills the borders from the map's tiles, and Reachable then collects the hostile
 * centres whose land has a border with a land of the side. MayAttack asks Reachable only on
 * battlefields with attacksNeighbours set. LandAt and MeadowAt pick the nearest stored place by
 * distance.
 */
#include "config/tables/map.h"
#include "standin/battle/Battlefield.h"

#include <algorithm>

// Which lands touch each other. On some battlefields only a neighbour's buildings may be attacked.

namespace standin {

using namespace qv;

constexpr int32_t CentresBegin = 300, CentresEnd = 400; // army types

static bool IsBuilding(const EnterAttr& object)
{
    return object.objAttr.orgType >= CentresBegin;
}

void Battlefield::Ground::FindBorders(const MapDefine& map)
{
    // The smaller id comes first, so a border is the same pair from whichever tile it is found.
    // Negative tiles can't index _keyPoints and are skipped.
    const auto add = [&](size_t one, size_t other) {
        const int16_t a = map._ters[one], b = map._ters[other];
        if (a != b && a >= 0 && b >= 0) borders.insert(std::minmax(map._keyPoints[a], map._keyPoints[b]));
    };
    const auto width = static_cast<size_t>(map._width);
    for (size_t i = 0; i < map._ters.size(); ++i) {
        // Looking left and up is enough, as later tiles look back. With a width of 4, tile 4
        // begins a row and is compared with tile 0 alone.
        if (i % width > 0) add(i, i - 1);
        if (i >= width) add(i, i - width);
    }
}

int32_t Battlefield::Ground::LandAt(const Vector2D& place) const
{
    const auto distance = [&](const Territory& each) {
        const float x = each.place.x - place.x, y = each.place.y - place.y;
        return x * x + y * y;
    };
    return territories.empty() ? 0 : std::ranges::min_element(territories, {}, distance)->id;
}

Vector2D Battlefield::Ground::MeadowAt(const Vector2D& place) const
{
    constexpr float Inside = 20; // of a block, from its middle
    const auto within = [&](const Vector2D& middle) {
        return Vector2D{std::clamp(place.x, middle.x - Inside, middle.x + Inside),
                        std::clamp(place.y, middle.y - Inside, middle.y + Inside)};
    };
    const auto distance = [&](const Vector2D& middle) { return Distance(within(middle), place); };
    return meadows.empty() ? place : within(*std::ranges::min_element(meadows, {}, distance));
}

std::vector<MapObjId> Battlefield::Reachable(const Side& side) const
{
    std::vector<MapObjId> centres;
    const auto touchesOwn = [&](int32_t land) {
        return std::ranges::any_of(ground.borders, [&](const auto& border) {
            const auto [one, other] = border;
            // For the border (3, 7) and land 7 this points to 3; a border without that land gives
            // null.
            const int32_t* beyond = one == land ? &other : other == land ? &one : nullptr;
            const int64_t* owner = beyond ? owners.Get(*beyond) : nullptr;
            return owner && *owner == side.id;
        });
    };
    for (const Unit& unit : units)
        if (IsBuilding(unit.state) && unit.state.objAttr.orgType <= CentresEnd &&
            AreFoes(side.id, unit.state.id.owner) && touchesOwn(ground.LandAt(unit.state.curpos)))
            centres.push_back(unit.state.id);
    return centres;
}

bool Battlefield::MayAttack(int64_t side, const Unit& foe) const
{
    if (!attacksNeighbours || side == Enemy || side == Raiders || !IsBuilding(foe.state)) return true;
    const bool isCentre = foe.state.objAttr.orgType <= CentresEnd;
    return std::ranges::count(Reachable(sides.at(side)), isCentre ? foe.state.id : CityOf(foe)) > 0;
}

}
