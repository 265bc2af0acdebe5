#include "client/battle/camera/TerrainCamera.h"
#include "engine/Clock.h"

#include <algorithm>

namespace {

// Stays with the camera, and follows it up and down more slowly.
class FollowSmooth : public Component {
public:
    float damp = 1;

    void LateUpdate() override
    {
        if (!TerrainCamera::Instance()) return;
        const Vector3 target = TerrainCamera::Instance()->RawCamera().Owner().Position();
        const float height = glm::mix(Owner().Position().y, target.y, std::min(Clock::FrameTime() * damp, 1.0f));
        Owner().SetPosition({target.x, height, target.z});
    }
};

COMPONENT(FollowSmooth, damp);

}
