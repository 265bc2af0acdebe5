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
    // Only an aircraft is more than its model: its ring lies on the ground below it.
    bool HitsModel(const Ray& ray, float tolerance = 0) const;

private:
    bool IsHit(const Ray& ray, float height, float tolerance) const;
};
