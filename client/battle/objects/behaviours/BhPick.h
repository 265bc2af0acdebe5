#pragma once

#include "client/battle/objects/Actor.h"
#include "engine/space/Ray.h"

// Whether a tap means the object.
class BhPick : public IActorBehaviour {
public:
    using IActorBehaviour::IActorBehaviour;

    // One that comes back into view is still selected.
    void Begin() override;

    // The tolerance is that of the finger, in square units.
    bool HitTest(const Ray& ray, float tolerance) const;
};
