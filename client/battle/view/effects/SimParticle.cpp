#include "client/names.h"
#include "engine/object/Object.h"

namespace {

// Ends an effect of a scene without a battle.
class SimParticle : public Component {
public:
    float _duration = 5;

protected:
    void Start() override { Owner().DestroyAfter(_duration); }
};

COMPONENT(SimParticle, _duration);

}
