/*
 * Reads a facility's size from a table and tests whether a place lies on it.
 */
#include "client/battle/map/FacilitySize.h"

#include "client/battle/map/TerrainDatabase.h"
#include "client/core/ConfigSets.h"
#include "config/tables/Lists.h"
#include "config/tables/building.h"

FacilitySize FacilitySize::Of(int32_t facility)
{
    const auto* condition = Config<TFacilitiesBuildCondition>().Get(facility);
    // "3;2" gives a width of 3 and a depth of 2.
    const auto sides = condition ? config::ReadInts(condition->facilityRect(), ';') : std::vector<int32_t>();
    return sides.size() < 2 ? FacilitySize() : FacilitySize{sides[0], sides[1]};
}

Vector2 FacilitySize::Sides() const
{
    return Vector2(width, depth) * TerrainDatabase::SquareSide;
}

bool FacilitySize::Covers(Vector3 centre, Vector3 place) const
{
    const Vector3 away = glm::abs(place - centre);
    // Height doesn't matter, and a place exactly on the edge is outside.
    return away.x < Sides().x / 2 && away.z < Sides().y / 2;
}
