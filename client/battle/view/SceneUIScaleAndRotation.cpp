/*
 * Places, turns and scales a panel for the main camera. SetData stores the layout and applies it
 * at once, and LateUpdate repeats that when the camera or the panel has moved. LieDown stops this
 * until SetData is called again.
 */
#include "client/battle/view/SceneUIScaleAndRotation.h"

#include "client/battle/objects/ActorManager.h"
#include "engine/ProfileScope.h"
#include "engine/space/Camera.h"
#include "toolkit/stage/Host.h"

#include <cmath>

// Designs are made for a screen so high.
constexpr float DesignHeight = 1080;

void SceneUIScaleAndRotation::OnCreate()
{
    if (const Ref<ui::Host> host = Owner().Get<ui::Host>()) host->worldScale = 1;
}

void SceneUIScaleAndRotation::SetData(int32_t maxLayer, std::vector<Vector3> places, float scale)
{
    const ProfileScope scope("SceneUIScaleAndRotation.SetData");
    _maxLayer = maxLayer;
    _layerDefaultPosition = std::move(places);
    _scale = scale;
    _lies = false;
    UpdateView();
}

void SceneUIScaleAndRotation::LieDown(Vector3 place, float scale)
{
    _lies = true;
    Owner().SetRotation(FromEuler({90, 0, 0}));
    Owner().SetPosition(place);
    Owner().SetLocalScale(Vector3(scale));
}

void SceneUIScaleAndRotation::LateUpdate()
{
    const Ref<Camera> camera = Camera::Main();
    if (_lies || !camera || (camera->Owner().World() == _cameraPlace && Owner().World() == _place)) return;
    UpdateView();
    // Stored after the update, which moves the panel itself; stored before, it would seem to have
    // moved in the next frame.
    _cameraPlace = camera->Owner().World();
    _place = Owner().World();
}

void SceneUIScaleAndRotation::UpdateView()
{
    const Ref<Camera> camera = Camera::Main();
    const size_t layer = size_t(ActorManager::LayerIndex());
    Object& panel = Owner();
    // With a limit of 2 it shows on layers 0 and 1 and shrinks to nothing from 2 on; a negative
    // limit never hides it.
    if (!camera || (_maxLayer >= 0 && int32_t(layer) >= _maxLayer)) return panel.SetLocalScale(Vector3(0));
    if (layer < _layerDefaultPosition.size() && panel.Parent()) {
        // Only y and z of the entry are used.
        const Vector3& place = _layerDefaultPosition[layer];
        panel.SetPosition(panel.Parent()->Position() + Vector3(0, place.y, place.z));
    }
    panel.SetRotation(camera->Owner().Rotation());
    // The height of the view at the panel's depth, so the panel must be in place first. At depth
    // 100 and 60 degrees it is about 115 units, or 0.107 for each unit of the design.
    const float seen = 2 * camera->ToScreen(panel.Position()).z * std::tan(glm::radians(camera->fieldOfView / 2));
    panel.SetLocalScale(Vector3(seen / DesignHeight * _scale));
}
