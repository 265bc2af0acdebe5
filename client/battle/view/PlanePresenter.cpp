#include "client/battle/view/PlanePresenter.h"

#include "client/battle/objects/Actor.h"
#include "engine/Clock.h"
#include "engine/assets/AssetField.h"
#include "engine/assets/Prefab.h"
#include "engine/maths/Random.h"
#include "engine/sound/AudioClip.h"

#include <algorithm>
#include <cmath>

COMPONENT(PlanePresenter, _trails, _movingSound, _dyingSound, _shooting, _shootingUp, _corpse, _circleRenderer,
          _flySpeed, _rotHover, _modelTransform);

static constexpr float FightTurn = 80, SteepestBank = 70; // degrees, the first a second

PlanePresenter::PlanePresenter() : BasePresenter({.fromGround = true}) {}

void PlanePresenter::LateUpdate()
{
    if (!actor()) return;
    if (CurrentState() == MapObjState::IDLE || IsShooting())
        Fly(Clock::FrameTime());
    else
        Lean(0, Clock::FrameTime());
    if (!_circleRenderer) return;
    const Vector3 place = Owner().Position();
    _circleRenderer->Owner().SetPosition({place.x, 0.3f, place.z});
}

static float YawOf(Vector3 way)
{
    return glm::degrees(std::atan2(way.x, way.z));
}

// Degrees by which it would have to turn.
static float DegreesTo(Vector3 from, Vector3 to)
{
    return std::remainder(YawOf(to) - YawOf(from), 360.0f);
}

void PlanePresenter::Fly(float seconds)
{
    if (IsShooting() != fights) {
        fights = !fights;
        _flySpeedFactor = fights ? 1 + 2 * RandomShare() : 1;
    }
    Actor& plane = *actor();
    const Vector3 middle = fights ? Target() : plane.OnMap(plane.ServerPosLogic());
    const Vector3 way = middle - plane.TransformPos();
    const float speed = _flySpeed * _flySpeedFactor, off = DegreesTo(plane.TransformForward(), way);
    // In a fight it passes over its target, flies on and comes back: whoever only circled there would never point at
    // it.
    const bool fliesOn = fights && std::abs(off) > 90 && glm::length(Vector2(way.x, way.z)) < 2 * speed;
    const float turn = fliesOn ? 0 : fights ? std::clamp(3 * off, -FightTurn, FightTurn) : off * _rotHover;
    plane.SetTransformRot(FromEuler({0, YawOf(plane.TransformForward()) + turn * seconds, 0}));
    plane.SetTransformPos(plane.TransformPos() + plane.TransformForward() * (speed * seconds));
    Lean(-turn * 0.6f, seconds);
}

void PlanePresenter::Lean(float degrees, float seconds)
{
    degrees = std::clamp(degrees, -SteepestBank, SteepestBank);
    bank += (degrees - bank) * std::min(3 * seconds, 1.0f);
    if (_modelTransform) _modelTransform->SetLocalEuler({0, 0, bank});
}

bool PlanePresenter::CanHit(const ShootingParams& weapon, Vector3 place) const
{
    const Vector3 way = place - Owner().Position();
    const float off = std::abs(DegreesTo(Owner().Forward(), way));
    return weapon._isBomb ? off < 90 && glm::length(Vector2(way.x, way.z)) < 30 : off < 8;
}
