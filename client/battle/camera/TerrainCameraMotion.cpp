// How the camera moves: by the player's fingers, on its own way to a place, and by explosions.

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/select/Selector.h"
#include "client/core/GameSwitches.h"
#include "client/core/Session.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/panels/UIManager.h"
#include "engine/Clock.h"
#include "engine/device/Screen.h"
#include "toolkit/stage/Stage.h"

#include <algorithm>
#include <cmath>
#include <utility>

static constexpr float ZOOM_TOLERANCE = 1;
static constexpr float CITY_TOLERANCE = 1;
static constexpr float PinchSpeed = 2000;              // logic units, times the change of the fingers' distance
static constexpr float ZoomDamp = 6, SlowDownDamp = 6; // a second
static constexpr double SwipeMemory = 0.1;             // seconds: a finger that rests longer has no momentum
static constexpr float Unseen = 0.001f;                // of the distance: less than a pixel
static constexpr float Hardest = 5;                    // units by which a shake moves the camera

void TerrainCamera::Update()
{
    const auto seconds = static_cast<float>(Clock::FrameTime());
    // Both may run in the same frame, since a swipe is allowed while a zoom glides.
    if (_lerpZooming) GlideToLayer(seconds);
    if (_slowingDown) SlowDown(seconds);
}

// --- Zoom

void TerrainCamera::OnPinch(ui::Event& gesture)
{
    DoPinch(gesture.scale - 1);
}

void TerrainCamera::DoPinch(float delta)
{
    if (_freezing || _lookingAt.IsRunning() || _lerpZooming || delta == 0 || UIManager::Instance()->Popuping()) return;
    _distance -= GameUtils::Switch("PinchSpeed", PinchSpeed) * delta;
    // Stays the old layer after StartLayerTween, so the clamp below stops at the old border: from
    // 300 in layer 1 a pinch of 0.1 at speed 2000 asks for 100, is held at 190, and the glide goes
    // on from there to 130.
    const ZoomLayer& layer = Layer();
    if (_distance < layer._disMin && _layerIndex > 0)
        StartLayerTween(_layerIndex - 1);
    else if (_distance > layer._disMax && _layerIndex < TopLayer())
        StartLayerTween(_layerIndex + 1);
    _distance = std::clamp(_distance, layer._disMin, layer._disMax);
    UpdateCamPos();
}

void TerrainCamera::StartLayerTween(int32_t index)
{
    // Set before the layer changes, so that a view request made by a listener is dropped and the
    // one at the glide's end counts.
    _lerpZooming = true;
    ChangeLayer(index);
}

void TerrainCamera::GlideToLayer(float seconds)
{
    const ZoomLayer& layer = Layer();
    // A 60th of a second covers a tenth of what is left, 190 to 184 on the way to 130. The limit
    // of 1 keeps a long frame from overshooting.
    const float share = std::clamp(seconds * ZoomDamp, 0.f, 1.f);
    _distance += share * (layer._disMiddle - _distance);
    _slope += share * (layer._slopAngel - _slope);
    _lerpZooming = std::abs(_distance - layer._disMiddle) >= ZOOM_TOLERANCE;
    if (!_lerpZooming) {
        _distance = layer._disMiddle;
        _slope = layer._slopAngel;
    }
    UpdateCamPos();
    RequestCameraViewSet();
}

// --- Swipes

// The map follows the finger.
void TerrainCamera::SwipeCamera(const ui::Event& gesture)
{
    if (_freezing || _lookingAt.IsRunning()) return;
    _slowingDown = false;
    _swiping = true;
    const auto ground = [this](Vector2 stage) {
        return ScreenToGroundPoint(Screen::ToScreen(stage * ui::Stage::GetScale()));
    };
    // Ground under the finger before, less ground under it now: the target moves against the
    // finger, which keeps the same spot beneath it.
    const Vector3 step = ground(gesture.place - gesture.moved) - ground(gesture.place);
    SetTargetLogicPos(_targetLogicPos + step);
    ForgetSwipe();
    _lastSwipeVs.push_back({step, Clock::Now()});
    UpdateCamPos();
}

void TerrainCamera::SwipeCameraEnd()
{
    // An end that directly follows StopMoving has no effect.
    if (!_swiping) return;
    _swiping = false;
    // Set even if no recent step is left, for SlowDown is what asks for the new view.
    _slowingDown = true;
    ForgetSwipe();
    Vector3 way(0);
    for (const SwipeStep& step : std::exchange(_lastSwipeVs, {}))
        way += step.way;
    // Slowing by 6 a second carries a speed on for a sixth of its value: 12 units in the last 0.1
    // seconds are 120 a second, which leads 20 further. SlowDown thus starts at the finger's
    // speed.
    _restLogicPos = OnMap(_targetLogicPos + way / (static_cast<float>(SwipeMemory) * SlowDownDamp));
}

void TerrainCamera::ForgetSwipe()
{
    std::erase_if(_lastSwipeVs, [](const SwipeStep& step) { return Clock::Now() - step.time > SwipeMemory; });
}

void TerrainCamera::SlowDown(float seconds)
{
    // Exponential in time, so the path doesn't depend on the frame rate.
    const Vector3 left = (_restLogicPos - _targetLogicPos) * std::exp(-seconds * SlowDownDamp);
    // From 130 away the glide ends once 0.13 units are left; the flag falls before the request
    // below, which would be refused otherwise.
    _slowingDown = glm::length(left) > _distance * Unseen;
    SetTargetLogicPos(_slowingDown ? _restLogicPos - left : _restLogicPos);
    UpdateCamPos();
    RequestCameraViewSet();
}

// A zoom goes on to its end.
void TerrainCamera::StopMoving()
{
    _swiping = _slowingDown = false;
    _lastSwipeVs.clear();
}

// The end of a swipe that is under way would not arrive any more.
void TerrainCamera::FreezingCamera(bool freeze)
{
    _freezing = freeze;
    if (freeze) StopMoving();
}

// --- To a place

// The nearest place on the map.
Vector3 TerrainCamera::OnMap(Vector3 position)
{
    // One unit short of the side, which SetTargetLogicPos no longer accepts; without a map it is
    // 0, as std::clamp needs a valid range.
    const float last = std::max(static_cast<float>(TerrainDatabase::Side()) * TerrainDatabase::BlockSide - 1, 0.f);
    return {std::clamp(position.x, 0.f, last), 0, std::clamp(position.z, 0.f, last)};
}

void TerrainCamera::LookAtLogicPosImmediate(Vector3 position)
{
    _lookingAt.Stop();
    StopMoving();
    // Not moved onto the map as in LookAtLogicPos: a coordinate outside keeps its old value.
    SetTargetLogicPos(position);
    UpdateCamPos();
    RequestCameraViewSet();
}

void TerrainCamera::LookAtLogicPos(Vector3 position)
{
    StopMoving();
    _restLogicPos = OnMap(position);
    // While this runs DoPinch and SwipeCamera do nothing, so the fingers can't pull the target
    // away.
    _lookingAt = Tween::Run(this, "lookingAt", _targetLogicPos, _restLogicPos, 1, [this](Vector3 place) {
                     SetTargetLogicPos(place);
                     UpdateCamPos();
                 })
                     .SetEase(Ease::QuadInOut)
                     .OnEnd([this] { RequestCameraViewSet(); });
}

static float Distance(const Vector2D& a, const Vector2D& b)
{
    return std::hypot(a.x - b.x, a.y - b.y);
}

void TerrainCamera::CityNavigate()
{
    const auto& cities = PlayerManager::MainPlayer()._cities;
    if (cities.empty()) return;
    // The last visit is found by its place, so when that city is no longer in the list the search
    // fails and the capital comes next.
    const auto last = std::ranges::find_if(
        cities, [this](const Shared<CityAttr>& city) { return Distance(city->pos, _cityNavPos) < CITY_TOLERANCE; });
    Shared<CityAttr> next;
    // From afar the way leads back to the last city first; within 4 units it goes on, from the end
    // of the list to its front.
    if (last == cities.end())
        next = PlayerManager::Instance()->GetCapitalCityAttr();
    else if (Distance(_cityNavPos, {_targetLogicPos.x, _targetLogicPos.z}) > 4)
        next = *last;
    else
        next = last + 1 == cities.end() ? cities.front() : *(last + 1);
    if (!next) return;
    LookAtLogicPos({next->pos.x, 0, next->pos.y});
    _cityNavPos = next->pos;
}

// From a city that the player has selected the way goes on to the next one.
void TerrainCamera::OnSelectionChange()
{
    const PickInfo* active = Selector::Instance()->ActiveSelection();
    if (!active || Session::IsTeachBattle) return;
    if (const auto city = PlayerManager::MainPlayer().TryGetCity(active->_id)) _cityNavPos = city->pos;
}

// --- Shakes

void TerrainCamera::Shake(float weight)
{
    if (Moving() || _shaking.IsRunning()) return;
    const float most = std::clamp(weight, 0.f, 1.f) * Hardest;
    _shaking = Tween::Run(this, "shaking", 1.f, 0.f, 1, [this, most](float left) {
                   // The factor left falls from 1 to 0 in a second, giving about eight swings that
                   // fade out; a weight of 0.5 moves it by 2.5 units at most.
                   const float way = most * left * std::sin(left * 50);
                   _myCamera->Owner().SetPosition(Owner().Position() + Vector3(0, 0, way));
               }).OnEnd([this] { EndShake(); });
}

void TerrainCamera::EndShake()
{
    // Stopped first, or a later step would displace the camera again.
    _shaking.Stop();
    _myCamera->Owner().SetLocalPosition(Vector3(0));
}
