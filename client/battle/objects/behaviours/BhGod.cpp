#include "client/battle/objects/behaviours/BhGod.h"

#include "client/battle/map/CityProtectTime.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/view/PresenterTools.h"
#include "engine/Clock.h"

bool BhGod::IsProtected() const
{
    return double(_actor.GetGodTime()) > Clock::Now() - _actor.LastSyncTime();
}

void BhGod::CheckBuildingState()
{
    const bool shows = IsProtected() && _actor.IsVisible() && ActorManager::LayerIndex() < 2;
    if (shows && !dome) dome = PresenterTools::AddEffect("zhengce", "Fanghuzhao", _actor.Owner());
    if (!dome) return;
    dome->SetActive(shows);
    if (const auto time = dome->GetBelow<CityProtectTime>(true))
        time->ResetTime(_actor.GetGodTime(), _actor.LastSyncTime());
    if (shows) KeepUpdating();
}

bool BhGod::Update()
{
    if (IsProtected()) return true;
    CheckBuildingState();
    return false;
}
