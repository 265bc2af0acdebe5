#pragma once

#include "client/names.h"
#include "engine/maths/Vector.h"

#include <cstdint>

// Shows on the map where an order goes.
class ArrowCreator {
public:
    enum class ArrowType { Red, Blue };
    static constexpr float Height = 1; // over the ground
    // Bits of the camera's zoom layers, the nearest first.
    static constexpr int32_t AllLayers = 0b1111, FarLayers = 0b1100;

    // An arrow in these layers; in others a ring flashes at its end. All positions are logic ones.
    static void PlayArrow(Vector3 start, Vector3 end, ArrowType type, int32_t showLayer, bool isParabola = false);
};
