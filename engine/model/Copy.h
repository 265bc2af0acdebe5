#pragma once

#include "engine/maths/Colour.h"
#include "engine/maths/Vector.h"

namespace engine {

// One of the many that are drawn at once: a matrix without its last row, and a colour.
struct Copy {
    Vector4 rows[3];
    Vector4 colour{1};

    Copy() = default;
    explicit Copy(const Matrix& place, Colour colour = {})
        : rows{glm::transpose(place)[0], glm::transpose(place)[1], glm::transpose(place)[2]},
          colour(colour.r, colour.g, colour.b, colour.a)
    {
    }
};

}
