#pragma once

#include "engine/draw/Batch.h"

namespace engine {

// Shapes along points, with smooth edges. The points are in place already.
class Outlines {
public:
    // Between two rows of points.
    static void AddStrip(Batch& batch, std::span<const Vector2> a, std::span<const Vector2> b, const Paint& paint,
                         const Rect& box);
    // Leads from a corner outwards, so far that both sides move by one.
    static Vector2 Mitre(Vector2 before, Vector2 at, Vector2 after);
};

}
