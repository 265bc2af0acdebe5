/*
 * Shows soldiers, their wall and what they build as three child objects, and ShowLook picks which
 * are seen. Shooting and dying bring the soldiers out without a change of look, so the wall or
 * building stays. Turn moves the soldiers alone.
 */
#include "client/battle/view/TroopsPresenter.h"

#include "engine/assets/AssetField.h"
#include "engine/assets/Prefab.h"
#include "engine/sound/AudioClip.h"
#include "protocol/messages/common/map_object.h"

COMPONENT(TroopsPresenter, _trails, _movingSound, _dyingSound, _shooting, _shootingUp, _trajectoryRoot, _corpse,
          _circleRenderer);

TroopsPresenter::TroopsPresenter() : BasePresenter({.sameAim = 0.01f, .soundAtMuzzle = true}) {}

void TroopsPresenter::OnCreate()
{
    _troopMode = Owner().Find("troop");
    _buildingMode = Owner().Find("building");
    _wallMode = Owner().Find("wall");
    ShowPart(_buildingMode, false);
    ShowPart(_wallMode, false);
    BasePresenter::OnCreate();
}

void TroopsPresenter::ShowLook(Look look)
{
    // Those who have come out to fight stay out.
    if (look == _curState2) return;
    // The wall stands before them, and stays there while they turn.
    if (look == Look::Special1 && _wallMode && _troopMode) _wallMode->SetRotation(_troopMode->Rotation());
    _curState2 = look;
    ShowPart(_troopMode, look != Look::Middle);
    ShowPart(_buildingMode, look == Look::Middle);
    ShowPart(_wallMode, look == Look::Special1);
}

void TroopsPresenter::EnterCannonade()
{
    // Shooting goes before readiness, and a second call does not start the idle pose again.
    if (IsShooting() || CurrentState() == MapObjState::SpecialBehavior2) return;
    PlayIdle();
    SetCurrentState(MapObjState::SpecialBehavior2);
}

void TroopsPresenter::Reset()
{
    LeavePostition();
    // LeavePostition returns at once when the look is already Normal, so the soldiers are shown
    // here in any case.
    ShowPart(_troopMode, true);
    BasePresenter::Reset();
}

void TroopsPresenter::PlayShooting(Vector3 logicTarget)
{
    // After PlaySetup they are hidden. _curState2 stays Middle, so a repeated PlaySetup changes
    // nothing and does not hide them in the middle of a fight.
    ShowPart(_troopMode, true);
    BasePresenter::PlayShooting(logicTarget);
}

void TroopsPresenter::PlayShooting(Actor& target)
{
    ShowPart(_troopMode, true);
    BasePresenter::PlayShooting(target);
}

void TroopsPresenter::PlayDying()
{
    ShowPart(_troopMode, true);
    BasePresenter::PlayDying();
}

bool TroopsPresenter::Turn(Quaternion rotation)
{
    if (_troopMode) _troopMode->SetRotation(rotation);
    return true;
}
