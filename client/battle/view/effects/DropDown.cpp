/*
 * Glides toward a point at sea height, 20 units ahead of where it started, then leaves its effect
 * and destroys itself.
 */
#include "client/battle/map/Common.h"
#include "client/battle/view/effects/PlaceEffect.h"
#include "engine/Clock.h"
#include "engine/assets/AssetField.h"
#include "engine/assets/Prefab.h"

#include <algorithm>

namespace {

// Falls in a glide ahead, and leaves an effect where it lands.
class DropDown : public Component {
public:
    std::shared_ptr<Prefab> _hitEffect;

    void Update() override
    {
        // Takes a share of what is left, 2 percent in a frame of 0.02 seconds, so it slows down
        // toward the end. The end must lie below 0 for the landing to come.
        const Vector3 place = glm::mix(Owner().Position(), _posEnd, std::min(Clock::FrameTime(), 1.0f));
        Owner().SetPosition(place);
        if (place.y >= 0) return;
        PlaceEffect(_hitEffect, place);
        Owner().Destroy();
    }

protected:
    void Start() override
    {
        const Vector3 place = Owner().Position() + Owner().Forward() * 20.0f;
        _posEnd = {place.x, Common::SEA_HEIGHT, place.z};
    }

private:
    Vector3 _posEnd{0};
};

COMPONENT(DropDown, _hitEffect);

}
