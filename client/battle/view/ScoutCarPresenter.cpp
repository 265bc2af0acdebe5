/*
 * Switches a scout car between hiding, scanning and having been found. Being found ends the covert
 * look and shows its effect for three seconds; Reset stops that timer and hides what is shown
 * before the base resets.
 */
#include "client/battle/view/ScoutCarPresenter.h"

#include "engine/assets/AssetField.h"
#include "engine/assets/Prefab.h"
#include "engine/sound/AudioClip.h"
#include "protocol/messages/common/map_object.h"

COMPONENT(ScoutCarPresenter, _trails, _movingSound, _dyingSound, _shooting, _shootingUp, _corpse, _circleRenderer,
          _scanCircle, _beScanedEffect);

void ScoutCarPresenter::Reset()
{
    _found.Stop();
    ShowPart(_beScanedEffect, false);
    EndScanning();
    LeaveCovert();
    BasePresenter::Reset();
}

void ScoutCarPresenter::PlayCovert()
{
    SetCurrentState(MapObjState::Executing);
}

void ScoutCarPresenter::PlayScan()
{
    SetCurrentState(MapObjState::Executing2);
    ShowPart(_scanCircle, true);
}

void ScoutCarPresenter::EndScanning()
{
    ShowPart(_scanCircle, false);
}

void ScoutCarPresenter::PlayBeScaned()
{
    LeaveCovert();
    ShowPart(_beScanedEffect, true);
    // Found again within three seconds, it counts anew: the older timer would hide the effect too
    // early.
    _found.Stop();
    _found = After(3, [this] { ShowPart(_beScanedEffect, false); });
}
