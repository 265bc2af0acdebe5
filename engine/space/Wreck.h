#pragma once

#include "engine/object/Object.h"

namespace engine {

// A part that an explosion throws about. It falls, turns over and comes to rest on the ground.
class WreckPart : public Component {
public:
    float mass = 1;
    // The height at which it comes to rest.
    float ground = 0;

    void Update() override;

private:
    friend void Explode(Object& tree, Vector3 centre, float force, float radius, float lift);
    Vector3 velocity{0};
    Vector3 spin{0};
    bool moves = false;
};

// Throws the active wreck parts of a tree away from the centre, the nearest hardest and none beyond the radius. Lift
// moves the centre down, so that they fly higher.
void Explode(Object& tree, Vector3 centre, float force, float radius, float lift = 0);

}
