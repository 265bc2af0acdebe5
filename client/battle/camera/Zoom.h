#pragma once

#include <cstdint>

// The camera's zoom layers. Near, models show whole; from the middle on chips stand for troops.
namespace Zoom {

constexpr int32_t Nearest = 0, Near = 1, Middle = 2, Far = 3, Farthest = 4;

// Without a camera it counts as near.
bool IsNear();
constexpr bool IsNear(int32_t layer)
{
    return layer <= Near;
}

}
