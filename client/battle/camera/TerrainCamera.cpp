#include "client/battle/camera/TerrainCamera.h"

#include "client/battle/camera/TouchManager.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/select/Selector.h"
#include "client/core/SocketWorker.h"
#include "client/session/BattlefieldSwitches.h"
#include "client/session/Game.h"
#include "client/ui/AudioManager.h"
#include "client/ui/UIManager.h"
#include "engine/Clock.h"
#include "engine/model/World.h"
#include "protocol/messages/client/view.h"

#include <algorithm>
#include <cmath>

static constexpr TerrainCamera::ZoomLayer Layers[] = {
    {42, 70, 130, 190, 2.4f, 1.5f},     {46, 190, 300, 430, 2.1f, 1.35f},    {50, 430, 650, 900, 1.9f, 1.2f},
    {54, 900, 1300, 1800, 1.75f, 1.1f}, {58, 1800, 2600, 3200, 1.6f, 1.05f},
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
    if (position.x >= 0 && position.x < side) _targetLogicPos.x = position.x;
    if (position.z >= 0 && position.z < side) _targetLogicPos.z = position.z;
}

void TerrainCamera::UpdateCamPos()
{
    EndShake();
    const Quaternion rotation = FromEuler({_slope, 0, 0});
    Owner().SetRotation(rotation);
    Owner().SetPosition(LogicPosToWorldPos(_targetLogicPos) - rotation * Vector3(0, 0, _distance));
    // From the farthest layer they are too small to see.
    World::GetSurroundings().shadows = _distance < Layers[3]._disMax ? _distance * 2 : 0;
    AudioManager::Instance()->UpdateListerPos(Owner().Position());
}

void TerrainCamera::ChangeLayer(int32_t index)
{
    const int32_t old = std::exchange(_layerIndex, index);
    if (old != index) OnLayerChange.Raise(old, index);
}

Vector3 TerrainCamera::ScreenToFlatLayerPoint(Vector2 screen, float height) const
{
    const Ray ray = _myCamera->RayThrough(screen);
    const Vector3 point = ray.At((height - ray.origin.y) / ray.direction.y);
    return {point.x, height, point.z};
}

// --- View

void TerrainCamera::CalculateVisibleRectInLogic(Vector2& bottomLeft, Vector2& size, float space) const
{
    const Vector3 corner = WorldPosToLogicPos(ScreenToGroundPoint({0, 0}));
    const float reach = std::max(_targetLogicPos.x - corner.x, _targetLogicPos.z - corner.z);
    const float aside = reach * Layer()._syncScaleWid;
    bottomLeft = {_targetLogicPos.x - aside - space, _targetLogicPos.z - reach - space};
    size = {2 * (aside + space), 2 * (reach * Layer()._syncScaleFar + space)};
}

TerrainCamera::Blocks TerrainCamera::CalculateVisibleRectInBasicBlock(int32_t space) const
{
    Vector2 from, size;
    CalculateVisibleRectInLogic(from, size, static_cast<float>(space) * TerrainDatabase::BlockSide);
    const int32_t last = std::max(TerrainDatabase::Side() - 1, 0);
    const auto block = [last](float place) { return std::clamp(ToInt(place / TerrainDatabase::BlockSide), 0, last); };
    return {block(from.x), block(from.x + size.x), block(from.y), block(from.y + size.y)};
}

ViewParam TerrainCamera::GetViewParam() const
{
    Vector2 bottomLeft, size;
    CalculateVisibleRectInLogic(bottomLeft, size, 0);
    return {.target = {_targetLogicPos.x, _targetLogicPos.z},
            .distance = _distance,
            .bottomLeft = {bottomLeft.x, bottomLeft.y},
            .viewSize = {size.x, size.y}};
}

void TerrainCamera::SetViewParam(const ViewParam& view)
{
    const auto away = [&](const ZoomLayer& layer) { return std::abs(layer._disMiddle - view.distance); };
    const auto* nearest =
        std::min_element(Layers, Layers + TopLayer() + 1, [&](auto& a, auto& b) { return away(a) < away(b); });
    SetTargetLogicPos({view.target.x, 0, view.target.y});
    _distance = nearest->_disMiddle;
    _slope = nearest->_slopAngel;
    UpdateCamPos();
    ChangeLayer(static_cast<int32_t>(nearest - Layers));
}

void TerrainCamera::RequestCameraViewSet()
{
    if (_lerpZooming || Moving() || request.IsRunning()) return;
    const bool isEarly = Clock::Now() - _lastRequestChangeViewSetTime < RequestPause;
    request = After(isEarly ? RequestPause : 0, [this] { SendView(); });
}

void TerrainCamera::SendView()
{
    if (!Game::Instance() || Game::Instance()->CurrentMapId() == MapId()) return;
    _lastRequestChangeViewSetTime = Clock::Now();
    SocketWorker::Instance()->SendProtocol<ChangeViewSet>({.mapId = Game::Instance()->CurrentMapId(),
                                                           .view = GetViewParam(),
                                                           .isFirst = std::exchange(_isFirstEnter, false)});
}
