/*
 * Turns its object against the camera's view in each frame and leads its scale to that of the zoom
 * layer. Without a TerrainCamera it uses the main camera and layer 0.
 */
#include "client/battle/camera/TerrainCamera.h"
#include "engine/Clock.h"

#include <algorithm>

namespace {

// Faces the camera, with a size for each of its zoom layers.
class Billboard3D : public Component {
public:
    std::vector<float> _layerScale;

    void Update() override
    {
        const Ref<Camera> camera = TerrainCamera::Instance() ? &TerrainCamera::Instance()->RawCamera() : Camera::Main();
        if (!camera) return;
        Owner().SetRotation(LookAlong(-camera->Owner().Forward()));
        const size_t layer = TerrainCamera::Instance() ? size_t(TerrainCamera::Instance()->LayerIndex()) : 0;
        if (layer >= _layerScale.size()) return;
        const Vector3 scale = Owner().LocalScale();
        // At 0.02 seconds a frame it covers 12 percent of the rest; the limit keeps a long frame
        // from overshooting.
        Owner().SetLocalScale(glm::mix(scale, Vector3(_layerScale[layer]), std::min(6 * Clock::FrameTime(), 1.0f)));
    }
};

COMPONENT(Billboard3D, _layerScale);

}
