/*
 * A start and a unit direction, so At takes a true distance.
 */
#pragma once

#include "engine/maths/Vector.h"

namespace engine {

struct Ray {
    Vector3 origin{0};
    // Of length 1.
    Vector3 direction{0, 0, 1};

    Vector3 At(float distance) const { return origin + direction * distance; }
};

}
