/*
 * Keeps the camera aimed at a point of the map and derives its place from that target, a distance,
 * a slope and a turn. Changes to these show only once UpdateCamPos carries them over to the scene.
 * The area in view comes from casting the four screen corners onto the ground, and serves both the
 * block range and the view sent to the map server. Requests for that view are held back until
 * swipes and zooms end, and go out at least a tenth of a second apart.
 */
#include "client/battle/camera/TerrainCamera.h"

#include "client/battle/camera/TouchManager.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/select/Selector.h"
#include "client/core/network/SocketWorker.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/scenes/Game.h"
#include "client/ui/AudioManager.h"
#include "client/ui/panels/UIManager.h"
#include "engine/Clock.h"
#include "engine/model/World.h"
#include "protocol/messages/client/view.h"

#include <algorithm>
#include <cmath>

// Each layer begins at the distance where the one before it ends, so a zoom finds no gap between
// them.
static constexpr TerrainCamera::ZoomLayer Layers[] = {
    {42, 70, 130, 190}, {46, 190, 300, 430}, {50, 430, 650, 900}, {54, 900, 1300, 1800}, {58, 1800, 2600, 3200},
};
static constexpr float FieldOfView = 40;
static constexpr double RequestPause = 0.1;

Ref<TerrainCamera> TerrainCamera::_instance;

void TerrainCamera::OnCreate()
{
    _instance = this;
    // An object of its own, which a shake moves about.
    _myCamera = Object::Make("Camera", &Owner())->Add<Camera>();
    _myCamera->fieldOfView = FieldOfView;
    _myCamera->nearest = 5;
    _myCamera->farthest = 9000;
    _distance = Layer()._disMiddle;
    _slope = Layer()._slopAngel;
    // Only where borders to neighbours matter does the first view count as such.
    _isFirstEnter = GameUtils::IsShowConnectSnapshot();
}

void TerrainCamera::Start()
{
    TouchManager::Instance()->OnPinch.Add(this, &TerrainCamera::OnPinch);
    if (Selector::Instance()) Selector::Instance()->OnSelectionChange.Add(this, &TerrainCamera::OnSelectionChange);
    OnLayerChange.Add(AudioManager::Instance().Get(), &AudioManager::OnLayerChange);
    UIManager::Instance()->onToggleSceneCamera.Add(this, [this](bool on) { _myCamera->draws = on; });
    UpdateCamPos();
}

void TerrainCamera::OnDestroy()
{
    World::GetSurroundings() = {};
}

// --- Place

const TerrainCamera::ZoomLayer& TerrainCamera::Layer() const
{
    return Layers[_layerIndex];
}

int32_t TerrainCamera::TopLayer()
{
    const bool showsAll = !Game::Instance() || Game::Instance()->ShowTopLayer();
    return static_cast<int32_t>(std::size(Layers)) - (showsAll ? 1 : 2);
}

void TerrainCamera::SetTargetLogicPos(Vector3 position)
{
    const float side = static_cast<float>(TerrainDatabase::Side()) * TerrainDatabase::BlockSide;
    // Each axis is judged alone, so at the map's edge the target can still slide along it.
    if (position.x >= 0 && position.x < side) _targetLogicPos.x = position.x;
    if (position.z >= 0 && position.z < side) _targetLogicPos.z = position.z;
}

void TerrainCamera::UpdateCamPos()
{
    // A shake has displaced the camera within its owner; that offset is cleared before the owner
    // is placed anew.
    EndShake();
    const Quaternion rotation = FromEuler({_slope, _turn, 0});
    Owner().SetRotation(rotation);
    // Backs away from the target against the line of sight: 130 away at 42 degrees puts the eye
    // about 87 up and 97 south.
    Owner().SetPosition(_targetLogicPos - rotation * Vector3(0, 0, _distance));
    // From the farthest layer they are too small to see.
    World::GetSurroundings().shadows = _distance < Layers[3]._disMax ? _distance * 2 : 0;
    AudioManager::Instance()->UpdateListerPos(Owner().Position());
}

void TerrainCamera::ChangeLayer(int32_t index)
{
    const int32_t old = std::exchange(_layerIndex, index);
    // Listeners run after the index is stored, so Layer() already gives the new one.
    if (old != index) OnLayerChange.Raise(old, index);
}

Vector3 TerrainCamera::ScreenToFlatLayerPoint(Vector2 screen, float height) const
{
    const Ray ray = _myCamera->RayThrough(screen);
    // Goes along the ray until its height fits: from 87 up with a y of -0.669 that is about 130. A
    // level ray has no such point.
    const Vector3 point = ray.At((height - ray.origin.y) / ray.direction.y);
    return {point.x, height, point.z};
}

// --- View

TerrainCamera::Area TerrainCamera::AreaFrom(const Pose& pose) const
{
    // Towards the horizon a trip sees no end.
    constexpr float LeastDown = 0.1f;
    const Quaternion rotation = FromEuler({pose.slope, pose.turn, 0});
    // Turns rays of the camera as it stands now into rays of the pose, so that the scene's camera
    // need not move.
    const Quaternion turn = rotation * glm::inverse(_myCamera->Owner().Rotation());
    const Vector3 eye = pose.target - rotation * Vector3(0, 0, pose.distance);
    Area area{Vector2(INFINITY), Vector2(-INFINITY)};
    for (const Vector2 corner : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 0), Vector2(1, 1)}) {
        const Vector3 ray = turn * _myCamera->RayThroughViewport(corner).direction;
        // Rays less steep than 0.1 are treated as if they were that steep: from 87 up they reach
        // 870 at most.
        const Vector3 point = eye + ray * (eye.y / std::max(-ray.y, LeastDown));
        area.low = glm::min(area.low, Vector2(point.x, point.z));
        area.high = glm::max(area.high, Vector2(point.x, point.z));
    }
    return area;
}

void TerrainCamera::CalculateVisibleRectInLogic(Vector2& bottomLeft, Vector2& size, float space) const
{
    const Area area = AreaFrom(GetPose());
    bottomLeft = area.low - space;
    size = area.high + space - bottomLeft;
}

TerrainCamera::Blocks TerrainCamera::CalculateVisibleRectInBasicBlock(int32_t space) const
{
    Vector2 from, size;
    CalculateVisibleRectInLogic(from, size, static_cast<float>(space) * TerrainDatabase::BlockSide);
    const int32_t last = std::max(TerrainDatabase::Side() - 1, 0);
    const auto block = [last](float place) { return std::clamp(ToInt(place / TerrainDatabase::BlockSide), 0, last); };
    return {block(from.x), block(from.x + size.x), block(from.y), block(from.y + size.y)};
}

// Within a layer fingers zoom to and fro, and nobody is asked: all that it shows from afar belongs to the view. So do
// those who stand a little outside, for they see what is in the picture.
ViewParam TerrainCamera::GetViewParam() const
{
    constexpr float Sight = 100;
    Pose pose = GetPose();
    if (!_flies) pose.distance = Layer()._disMax;
    const Area area = AreaFrom(pose);
    const Vector2 low = area.low - Sight, size = area.high + Sight - low;
    // The true distance goes out, not the widened one, for SetViewParam picks the layer by it.
    return {.target = {_targetLogicPos.x, _targetLogicPos.z},
            .distance = _distance,
            .bottomLeft = {low.x, low.y},
            .viewSize = {size.x, size.y}};
}

void TerrainCamera::SetViewParam(const ViewParam& view)
{
    const auto away = [&](const ZoomLayer& layer) { return std::abs(layer._disMiddle - view.distance); };
    // The closest resting distance wins, not the layer's range: 200 gives layer 0, being 70 from
    // its 130, although layer 1 starts at 190.
    const auto* nearest =
        std::min_element(Layers, Layers + TopLayer() + 1, [&](auto& a, auto& b) { return away(a) < away(b); });
    _lookingAt.Stop();
    StopMoving();
    _lerpZooming = _flies = false;
    _turn = 0;
    SetTargetLogicPos({view.target.x, 0, view.target.y});
    _distance = nearest->_disMiddle;
    _slope = nearest->_slopAngel;
    UpdateCamPos();
    ChangeLayer(static_cast<int32_t>(nearest - Layers));
}

void TerrainCamera::FlyTo(Vector3 eye, Quaternion rotation)
{
    _lookingAt.Stop();
    StopMoving();
    _lerpZooming = false;
    _flies = true;
    const Vector3 ahead = rotation * Vector3(0, 0, 1);
    const float farthest = Layers[TopLayer()]._disMax;
    // Length of the sight line down to height 0: 500 up with a y of -0.5 gives 1000. Looking level
    // or up, or past the farthest layer, it is capped.
    _distance = ahead.y < 0 ? std::min(eye.y / -ahead.y, farthest) : farthest;
    _slope = glm::degrees(std::asin(std::clamp(-ahead.y, -1.f, 1.f)));
    _turn = glm::degrees(std::atan2(ahead.x, ahead.z));
    // Set directly, since a trip may look at places off the map, which SetTargetLogicPos refuses.
    _targetLogicPos = eye + ahead * _distance;
    UpdateCamPos();
    // UpdateCamPos builds its rotation from slope and turn alone; this brings back any roll.
    Owner().SetRotation(rotation);
    int32_t layer = 0;
    while (layer < TopLayer() && Layers[layer]._disMax < _distance)
        layer++;
    ChangeLayer(layer);
}

// It is asked when the camera rests. What is asked for meanwhile is asked once.
void TerrainCamera::RequestCameraViewSet()
{
    // GlideToLayer and SlowDown ask after every step; only once both have ended does a request get
    // past here.
    if (Moving() || _lerpZooming || _requesting.IsRunning()) return;
    const double sinceLast = Clock::Now() - _lastRequestChangeViewSetTime;
    // The view is read when the timer fires, so a delayed request sends the latest one.
    _requesting = After(sinceLast < RequestPause ? RequestPause : 0, [this] { RequestCameraViewSetByTime(); });
}

void TerrainCamera::RequestCameraViewSetByTime()
{
    // Leaving here keeps _isFirstEnter as it is for the first request that is really sent.
    if (!Game::Instance() || !Game::Instance()->IsMapKnown()) return;
    _lastRequestChangeViewSetTime = Clock::Now();
    SocketWorker::Instance()->SendProtocol<ChangeViewSet>({.mapId = Game::Instance()->CurrentMapId(),
                                                           .view = GetViewParam(),
                                                           .isFirst = std::exchange(_isFirstEnter, false)});
}
