#include "client/battle/view/PlanePresenter.h"

#include "client/battle/objects/Actor.h"
#include "client/battle/objects/behaviours/Turning.h"
#include "engine/Clock.h"
#include "engine/assets/AssetField.h"
#include "engine/assets/Prefab.h"
#include "engine/sound/AudioClip.h"

COMPONENT(PlanePresenter, _trails, _movingSound, _dyingSound, _shooting, _shootingUp, _corpse, _circleRenderer,
          _flySpeed, _modelTransform);

static constexpr ShootingStyle Style{};

PlanePresenter::PlanePresenter() : BasePresenter(Style) {}

void PlanePresenter::LateUpdate()
{
    if (!actor()) return;
    const float seconds = Clock::FrameTime();
    if (CurrentState() == MapObjState::IDLE || IsShooting())
        Fly(seconds);
    else
        Return(seconds);
    if (!_circleRenderer) return;
    const Vector3 place = Owner().Position();
    _circleRenderer->Owner().SetPosition({place.x, 0.3f, place.z});
}

static float YawOf(Vector3 way)
{
    return glm::degrees(std::atan2(way.x, way.z));
}

void PlanePresenter::Fly(float seconds)
{
    // In a fight the loops are narrower for the speed.
    const float agility = IsShooting() ? 0.6f : 0.3f, speed = IsShooting() ? 2 * _flySpeed : _flySpeed;
    const Vector3 home = actor()->TransformPos() - Owner().Position();
    const float yaw = YawOf(Owner().Forward());
    const float turn = agility * std::remainder(YawOf(home) - yaw, 360.0f);
    Owner().SetRotation(FromEuler({0, yaw + turn * seconds, 0}));
    Owner().SetPosition(Owner().Position() + Owner().Forward() * (speed * seconds));
    Lean(-turn * 0.6f, seconds);
}

// To its object, which moves by itself.
void PlanePresenter::Return(float seconds)
{
    const float share = std::min(2 * seconds, 1.0f);
    Owner().SetLocalPosition(Owner().LocalPosition() * (1 - share));
    Owner().SetLocalRotation(Blend(Owner().LocalRotation(), NoRotation, share));
    Lean(0, seconds);
}

void PlanePresenter::Lean(float degrees, float seconds)
{
    bank += (degrees - bank) * std::min(3 * seconds, 1.0f);
    if (_modelTransform) _modelTransform->SetLocalEuler({0, 0, bank});
}

bool PlanePresenter::CanHit(const ShootingParams& weapon, Vector3 place) const
{
    const Vector3 way = place - Owner().Position();
    if (weapon._isBomb) return way.x * way.x + way.z * way.z < 30 * 30;
    return std::abs(std::remainder(YawOf(way) - YawOf(Owner().Forward()), 360.0f)) < 15;
}
