#include "client/names.h"
#include "engine/object/Object.h"

namespace {

// Ends an effect after a while, whatever is still to be seen of it.
class ParticleGroup : public Component {
public:
    float _duration = 5;

protected:
    void Start() override { Owner().DestroyAfter(_duration); }
};

COMPONENT(ParticleGroup, _duration);

}
