/*
 * Keeps a DynamicLeader on its object and gives it a fresh path from FindWay at a fixed count of
 * frames.
 */
#include "client/battle/view/WayArrow.h"

#include "client/core/loading/ResourceLoader.h"

static constexpr int32_t REBUILD_INTERVAL = 10; // frames

void WayArrow::OnCreate()
{
    _leader = Owner().Add<DynamicLeader>();
    _leader->material = ResourceLoader::LoadFromKernelBundle<Material>("ui", "GroundArrow.mat");
}

void WayArrow::Update()
{
    // Steps 1 to 10 return and the 11th rebuilds, so the first way shows only then.
    if (++_rebuildStep <= REBUILD_INTERVAL) return;
    _rebuildStep = 0;
    _leader->Clear();
    _leader->_path = FindWay();
    _leader->RebuildMesh();
}
