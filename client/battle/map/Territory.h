#pragma once

#include <cstdint>

// What a territory is stands in the upper four bits of its number; for where it is see PlaceOf in TerrainDatabase.h.
inline bool IsCityLand(int32_t territory)
{
    return territory >> 28 == 1;
}
