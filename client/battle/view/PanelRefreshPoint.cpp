/*
 * Counts down with a text and a bar that fills as the time passes. SetData fixes the end by the
 * server's clock, and UpdateView hands it to Countdown.
 */
#include "client/battle/view/PanelRefreshPoint.h"

#include "client/battle/view/SceneUIScaleAndRotation.h"
#include "client/core/time/ServerClock.h"
#include "client/ui/Countdown.h"
#include "client/ui/Utility.h"

PANEL(PanelRefreshPoint, nodes(TimeText, TimeBar));

void PanelRefreshPoint::SetData(int64_t refreshTime)
{
    _refreshTime = refreshTime;
    // In milliseconds: 90 seconds end at now + 90000.
    _end = ServerClock::Now() + refreshTime * 1000;
    Owner().Add<SceneUIScaleAndRotation>()->SetData(-1, {}, 1);
    SkeinPanel::SetData();
}

void PanelRefreshPoint::UpdateView()
{
    TimeBar->SetMax(static_cast<double>(_refreshTime));
    Countdown::Show(TimeText, _end, {}, [this](int64_t left) {
        // With 30 of 90 seconds left, the bar stands at 60.
        TimeBar->SetValue(static_cast<double>(_refreshTime - left));
        return Utility::SecondsToTimeLeftString(static_cast<double>(left));
    });
}
