/*
 * Asks the current camera for its layer to answer IsNear.
 */
#include "client/battle/camera/Zoom.h"

#include "client/battle/camera/TerrainCamera.h"

bool Zoom::IsNear()
{
    const Ref<TerrainCamera> camera = TerrainCamera::Instance();
    return !camera || IsNear(camera->LayerIndex());
}
