#include "client/battle/view/ShipPresenter.h"

#include "client/battle/objects/Actor.h"
#include "engine/Clock.h"
#include "engine/assets/AssetField.h"
#include "engine/assets/Prefab.h"
#include "engine/sound/AudioClip.h"

#include <algorithm>

COMPONENT(ShipPresenter, _trails, _movingSound, _dyingSound, _shooting, _shootingUp, _corpse, _circleRenderer,
          _defaultRotationY, _defaultPosY);

ShipPresenter::ShipPresenter() : BasePresenter({.oneMuzzle = true, .swings = true}) {}

void ShipPresenter::Reset()
{
    _turned = _goal = 0;
    BasePresenter::Reset();
}

// Its object faces the target. The hull swings within the second that the guns need, and back when the ship sails.
void ShipPresenter::Update()
{
    if (IsShooting()) _goal = _defaultRotationY;
    if (CurrentState() == MapObjState::MOVE) _goal = 0;
    if (_turned == _goal) return;
    const float step = std::abs(_defaultRotationY) * Clock::FrameTime();
    _turned = std::clamp(_goal, _turned - step, _turned + step);
    Owner().SetLocalEuler({0, _turned, 0});
}

// Its own side sees the boat through the water: it needs no other look.
bool ShipPresenter::CheckInvisable(Actor& actor)
{
    return actor.IsInvisiable = actor.IsConcealed();
}

bool ShipPresenter::CheckIsInVisiabled() const
{
    return actor() && actor()->IsInvisiable;
}

void ShipPresenter::CheckPositionY(float scale)
{
    const Vector3 place = Owner().LocalPosition();
    Owner().SetLocalPosition({place.x, _defaultPosY * scale, place.z});
    DrawSunken(scale > 0);
}
