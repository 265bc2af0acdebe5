#include "client/battle/view/TroopsPresenter.h"

#include "engine/assets/AssetField.h"
#include "engine/assets/Prefab.h"
#include "engine/sound/AudioClip.h"
#include "protocol/messages/common/map_object.h"

COMPONENT(TroopsPresenter, _trails, _movingSound, _dyingSound, _shooting, _shootingUp, _trajectoryRoot, _corpse,
          _circleRenderer);

static constexpr ShootingStyle Style{.sameAim = 0.01f, .soundAtMuzzle = true};

TroopsPresenter::TroopsPresenter() : BasePresenter(Style) {}

static void Show(const Ref<Object>& part, bool show)
{
    if (part) part->SetActive(show);
}

void TroopsPresenter::OnCreate()
{
    _troopMode = Owner().Find("troop");
    _buildingMode = Owner().Find("building");
    _wallMode = Owner().Find("wall");
    Show(_buildingMode, false);
    Show(_wallMode, false);
    BasePresenter::OnCreate();
}

void TroopsPresenter::ShowLook(Look look)
{
    // Those who have come out to fight stay out.
    if (look == _curState2) return;
    // The wall stands before them, and stays there while they turn.
    if (look == Look::Special1 && _wallMode && _troopMode) _wallMode->SetRotation(_troopMode->Rotation());
    _curState2 = look;
    Show(_troopMode, look != Look::Middle);
    Show(_buildingMode, look == Look::Middle);
    Show(_wallMode, look == Look::Special1);
}

void TroopsPresenter::EnterCannonade()
{
    if (IsShooting() || CurrentState() == MapObjState::SpecialBehavior2) return;
    PlayIdle();
    SetCurrentState(MapObjState::SpecialBehavior2);
}

void TroopsPresenter::Reset()
{
    LeavePostition();
    Show(_troopMode, true);
    BasePresenter::Reset();
}

void TroopsPresenter::PlayShooting(Vector3 logicTarget)
{
    Show(_troopMode, true);
    BasePresenter::PlayShooting(logicTarget);
}

void TroopsPresenter::PlayShooting(Actor& target)
{
    Show(_troopMode, true);
    BasePresenter::PlayShooting(target);
}

void TroopsPresenter::PlayDying()
{
    Show(_troopMode, true);
    BasePresenter::PlayDying();
}

bool TroopsPresenter::Turn(Quaternion rotation)
{
    if (_troopMode) _troopMode->SetRotation(rotation);
    return true;
}
