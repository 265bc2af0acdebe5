#pragma once

#include "engine/maths/Vector.h"

#include <cstdint>

// How many squares of the map a facility covers. None when the table doesn't tell.
struct FacilitySize {
    int32_t width = 0, depth = 0;

    static FacilitySize Of(int32_t facility);
    explicit operator bool() const { return width > 0 && depth > 0; }
    // In logic units.
    engine::Vector2 Sides() const;
    bool Covers(engine::Vector3 centre, engine::Vector3 place) const;
};
