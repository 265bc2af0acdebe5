/*
 * Makes a supply object at the aircraft's own place and rotation every _timeRate seconds while the
 * state is Supplying. StartSupply only sets that state; Update does the dropping.
 */
#include "client/battle/view/TransportPresenter.h"

#include "engine/Clock.h"
#include "engine/assets/AssetField.h"
#include "engine/assets/Prefab.h"
#include "engine/sound/AudioClip.h"
#include "protocol/messages/common/map_object.h"

COMPONENT(TransportPresenter, _trails, _movingSound, _dyingSound, _shooting, _shootingUp, _corpse, _circleRenderer,
          _flySpeed, _modelTransform, _supplyObj, _timeRate);

void TransportPresenter::StartSupply()
{
    SetCurrentState(MapObjState::Supplying);
}

void TransportPresenter::Update()
{
    if (CurrentState() != MapObjState::Supplying || Clock::Now() < _nextDrop) return;
    // Kept when supplying ends, so starting again within _timeRate brings no earlier drop.
    _nextDrop = Clock::Now() + _timeRate;
    if (!_supplyObj) return;
    const Ref<Object> supplies = _supplyObj->Make();
    supplies->SetPosition(Owner().Position());
    supplies->SetRotation(Owner().Rotation());
}
