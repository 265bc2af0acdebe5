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

// How sharply it turns in a fight.
static constexpr float RotFight = 0.6f;
// A bomber makes long straight passes there: it flies on while the middle of its loops is less than so many degrees off
// its nose, and so far past it.
static constexpr float FliesOn = 60, FliesPast = 40;
// Degrees: how far it leans over, at most, and for each by which it turns in a second. How quickly it does.
static constexpr float SteepestBank = 70, BankPerTurn = 0.6f, BankDamp = 3;
// A target counts as ahead of its nose; as below its bomb bay.
static constexpr float GunAngle = 8, BombReach = 30;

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
    if (IsShooting() != _fights) {
        _fights = !_fights;
        _flySpeedFactor = _fights ? 1 + 2 * RandomShare() : 1;
    }
    Actor& plane = *actor();
    const float speed = _flySpeed * _flySpeedFactor, turn = TurnTowards(plane.OnMap(plane.ServerPosLogic()));
    plane.SetTransformRot(FromEuler({0, YawOf(plane.TransformForward()) + turn * seconds, 0}));
    const Vector3 place = plane.TransformPos() + plane.TransformForward() * (speed * seconds);
    plane.SetTransformPos({place.x, plane.Altitude(), place.z});
    Lean(-turn * BankPerTurn, seconds);
}

// Degrees a second.
float PlanePresenter::TurnTowards(Vector3 middle) const
{
    const Vector3 way = middle - actor()->TransformPos();
    const float off = DegreesTo(actor()->TransformForward(), way);
    if (!_fights) return off * _rotHover;
    const bool isAhead = std::abs(off) < FliesOn;
    const bool isJustBehind = std::abs(off) > 90 && glm::length(Vector2(way.x, way.z)) < FliesPast;
    const bool isBomber = _shooting && _shooting->_isBomb;
    return isBomber && (isAhead || isJustBehind) ? 0 : off * RotFight;
}

void PlanePresenter::Lean(float degrees, float seconds)
{
    degrees = std::clamp(degrees, -SteepestBank, SteepestBank);
    _bank += (degrees - _bank) * std::min(BankDamp * seconds, 1.0f);
    if (_modelTransform) _modelTransform->SetLocalEuler({0, 0, _bank});
}

bool PlanePresenter::CanHit(const ShootingParams& weapon, Vector3 place) const
{
    const Vector3 way = place - Owner().Position();
    const float off = std::abs(DegreesTo(Owner().Forward(), way));
    return weapon._isBomb ? off < 90 && glm::length(Vector2(way.x, way.z)) < BombReach : off < GunAngle;
}
