#include "client/battle/view/SceneUIScaleAndRotation.h"

#include "client/battle/objects/ActorManager.h"
#include "engine/ProfileScope.h"
#include "engine/device/Screen.h"
#include "engine/space/Camera.h"
#include "toolkit/stage/Host.h"
#include "toolkit/stage/Stage.h"

#include <algorithm>
#include <cmath>

// Designs are made for a screen so high.
constexpr float DesignHeight = 1080;
// What a sign says stands above its place.
constexpr float LineHeight = 40;

static bool IsCovered(const ui::Node& line)
{
    constexpr float Step = 60; // the screen's buttons are larger
    const ui::Rect room = line.OnStage();
    for (float x = 0; x < room.width + Step; x += Step)
        for (const float y : {room.y, room.y + room.height})
            if (ui::Stage::HidesWorld({room.x + std::min(x, room.width), y})) return true;
    return false;
}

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
    UpdateView();
}

void SceneUIScaleAndRotation::LateUpdate()
{
    const Ref<Camera> camera = Camera::Main();
    if (!camera || (!_isHidden && camera->Owner().World() == _cameraPlace && Owner().World() == _place)) return;
    UpdateView();
    _cameraPlace = camera->Owner().World();
    _place = Owner().World();
}

void SceneUIScaleAndRotation::UpdateView()
{
    const Ref<Camera> camera = Camera::Main();
    const size_t layer = size_t(ActorManager::LayerIndex());
    Object& panel = Owner();
    if (!camera || (_maxLayer >= 0 && int32_t(layer) >= _maxLayer)) return panel.SetLocalScale(Vector3(0));
    if (layer < _layerDefaultPosition.size() && panel.Parent()) {
        const Vector3& place = _layerDefaultPosition[layer];
        panel.SetPosition(panel.Parent()->Position() + Vector3(0, place.y, place.z));
    }
    panel.SetRotation(camera->Owner().Rotation());
    const Vector3 pixel = camera->ToScreen(panel.Position());
    const Vector2 foot = Screen::ToUi(Vector2(pixel)) / ui::Stage::GetScale();
    _isHidden = ui::Stage::HidesWorld(foot) || ui::Stage::HidesWorld(foot - Vector2(0, LineHeight));
    const float seen = 2 * pixel.z * std::tan(glm::radians(camera->fieldOfView / 2));
    panel.SetLocalScale(Vector3(_isHidden ? 0 : seen / DesignHeight * _scale));
    if (!_longLine) return;
    _longLine->SetAlpha(1);
    if (!_isHidden && _longLine->IsShown() && IsCovered(*_longLine)) _longLine->SetAlpha(0);
}
