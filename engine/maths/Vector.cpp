#include "engine/maths/Vector.h"

#include <cmath>
#include <limits>

namespace engine {

namespace {

template <class Whole>
Whole Cut(double value)
{
    if (std::isnan(value)) return 0;
    // The largest whole number may have no double of its own: the next one is its limit.
    const double limit = -double(std::numeric_limits<Whole>::min());
    if (value >= limit) return std::numeric_limits<Whole>::max();
    if (value <= -limit) return std::numeric_limits<Whole>::min();
    return Whole(value);
}

}

int32_t ToInt(double value)
{
    return Cut<int32_t>(value);
}

int64_t ToLong(double value)
{
    return Cut<int64_t>(value);
}

Vector3 Normalized(Vector3 vector)
{
    const float length = glm::length(vector);
    return length > 0 ? vector / length : Vector3(0);
}

}
