/*
 * Keeps a marker's level of detail in step with the camera's layer, at the start and on each
 * change.
 */
#include "client/battle/select/CommandTarget.h"

#include "client/battle/camera/TerrainCamera.h"
#include "engine/model/DetailLevels.h"

COMPONENT(BaseCommandTarget);
COMPONENT(BuildFacilityCommandTarget);

void BaseCommandTarget::Start()
{
    const auto camera = TerrainCamera::Instance();
    if (!camera) return;
    camera->OnLayerChange.Add(this, &BaseCommandTarget::OnChangeLayer);
    // Sets the level for the layer that the camera has already.
    OnChangeLayer(0, camera->LayerIndex());
}

void BaseCommandTarget::OnChangeLayer(int32_t, int32_t to)
{
    if (const auto levels = Owner().Get<DetailLevels>()) levels->Force(LevelOn(to));
}
