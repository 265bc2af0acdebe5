/*
 * Shows the protection effect and keeps updating while it is visible, so that it ends on time even
 * without news.
 */
#include "client/battle/objects/behaviours/BhGod.h"

#include "client/battle/camera/Zoom.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/view/Presenter.h"
#include "engine/Clock.h"

bool BhGod::IsProtected() const
{
    // Counts from the last record: 60 recorded at 100 protects until just before 160.
    return double(_actor.GetGodTime()) > Clock::Now() - _actor.LastRecordTime();
}

void BhGod::CheckBuildingState()
{
    const auto city = _actor.CurrentPresenter().As<Presenter>();
    if (!city) return;
    const bool shows = IsProtected() && _actor.IsVisible();
    city->ShowGodEffect(shows, Zoom::IsNear(), _actor.GetGodTime(), _actor.LastRecordTime());
    if (shows) KeepUpdating();
}

bool BhGod::Update()
{
    if (IsProtected()) return true;
    CheckBuildingState();
    return false;
}
