/*
 * Switches its renderers on below the Far layer and off from there on, each time the terrain
 * camera changes its layer.
 */
#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/camera/Zoom.h"
#include "engine/model/Renderer.h"

namespace {

// Hides what is too small to be seen from far away.
class CheckLod : public Component {
public:
    std::vector<Ref<Renderer>> _renderers;

protected:
    void Start() override
    {
        if (!TerrainCamera::Instance()) return;
        TerrainCamera::Instance()->OnLayerChange.Add(this, &CheckLod::OnLayerChange);
        // The event tells only of changes, so the present layer is applied here once.
        OnLayerChange(0, TerrainCamera::Instance()->LayerIndex());
    }

private:
    void OnLayerChange(int32_t, int32_t layer)
    {
        for (const auto& renderer : _renderers)
            if (renderer) renderer->enabled = layer < Zoom::Far;
    }
};

COMPONENT(CheckLod, _renderers);

}
