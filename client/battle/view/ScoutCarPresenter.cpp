#include "client/battle/view/ScoutCarPresenter.h"

#include "engine/assets/AssetField.h"
#include "engine/assets/Prefab.h"
#include "engine/sound/AudioClip.h"
#include "protocol/messages/common/map_object.h"

COMPONENT(ScoutCarPresenter, _trails, _movingSound, _dyingSound, _shooting, _shootingUp, _corpse, _circleRenderer,
          _scanCircle, _beScanedEffect);

static constexpr ShootingStyle Style{};

ScoutCarPresenter::ScoutCarPresenter() : BasePresenter(Style) {}

static void Show(const Ref<Object>& part, bool show)
{
    if (part) part->SetActive(show);
}

void ScoutCarPresenter::Reset()
{
    found.Stop();
    Show(_beScanedEffect, false);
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
    Show(_scanCircle, true);
}

void ScoutCarPresenter::EndScanning()
{
    Show(_scanCircle, false);
}

void ScoutCarPresenter::PlayBeScaned()
{
    LeaveCovert();
    Show(_beScanedEffect, true);
    found.Stop();
    found = After(3, [this] { Show(_beScanedEffect, false); });
}
