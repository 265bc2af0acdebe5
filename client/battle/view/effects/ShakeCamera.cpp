/*
 * Shakes the terrain camera once at the start, more strongly the nearer its object lies ahead of a
 * zoomed-in camera.
 */
#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/camera/Zoom.h"

#include <cmath>

namespace {

// Something so heavy that the camera feels it when it is near.
class ShakeCamera : public Component {
protected:
    void Start() override
    {
        const Ref<TerrainCamera> camera = TerrainCamera::Instance();
        if (!camera || !Zoom::IsNear()) return;
        const Vector3 way = Owner().Position() - camera->RawCamera().Owner().Position();
        // Sideways offset counts for less: with _disMin 50, an object 40 ahead and 20 aside is at
        // 46 of 100 and shakes with 0.54.
        const float reach = 2 * camera->Layer()._disMin, distance = way.z + 0.3f * std::abs(way.x);
        if (way.z > 0 && distance < reach) camera->Shake(1 - distance / reach);
    }
};

COMPONENT(ShakeCamera);

}
