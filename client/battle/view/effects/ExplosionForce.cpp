#include "client/names.h"
#include "engine/maths/Random.h"
#include "engine/object/Object.h"
#include "engine/space/Wreck.h"

namespace {

// Throws about the loose parts of what it belongs to.
class ExplosionForce : public Component {
public:
    // How far from its own place the middle of the explosion can be.
    float _randomRadius = 0;
    float _force = 0, _radius = 0, _upModifier = 0;

protected:
    void Start() override
    {
        const Vector3 aside(RandomShare(), 0, RandomShare());
        Explode(*Owner().Parent(), Owner().Position() + aside * _randomRadius, _force, _radius, _upModifier);
    }
};

COMPONENT(ExplosionForce, _randomRadius, _force, _radius, _upModifier);

}
