/*
 * Sets up vehicles whose barrel sinks no lower than a slope of -0.17, and shows their special move
 * through the Executing state.
 */
#include "client/battle/view/TanksPresenter.h"

#include "engine/assets/AssetField.h"
#include "engine/assets/Prefab.h"
#include "engine/sound/AudioClip.h"
#include "protocol/messages/common/map_object.h"

COMPONENT(TanksPresenter, _trails, _movingSound, _dyingSound, _shooting, _shootingUp, _trajectoryRoot, _corpse,
          _circleRenderer);

TanksPresenter::TanksPresenter() : BasePresenter({.lowestBarrel = -0.17f}) {}

void TanksPresenter::PlaySpecialMove()
{
    SetCurrentState(MapObjState::Executing);
}
