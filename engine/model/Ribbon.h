#pragma once

#include "engine/model/Renderer.h"

#include <span>

namespace engine {

// A flat strip along points of the world, for borders, roads and tracks.
class Ribbon : public MeshRenderer {
public:
    float width = 1;
    // Units of length for one picture along the strip; 0 stretches one over all of it.
    float pictureLength = 0;

    // A closed one leads back to its first point.
    void SetPoints(std::span<const Vector3> points, bool closed = false);
};

}
