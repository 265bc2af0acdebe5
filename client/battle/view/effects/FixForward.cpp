#include "client/names.h"
#include "engine/object/Object.h"

namespace {

// Faces north, wherever what it belongs to turns.
class FixForward : public Component {
public:
    void LateUpdate() override { Owner().SetRotation(NoRotation); }
};

COMPONENT(FixForward);

}
