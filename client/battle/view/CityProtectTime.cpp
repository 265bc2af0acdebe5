/*
 * Turns the seconds left into a fixed end time and rewrites the text by a timer that sets itself
 * again, at the pace of the smallest unit shown.
 */
#include "client/battle/view/CityProtectTime.h"

#include "client/core/time/TimeText.h"
#include "engine/Clock.h"
#include "engine/model/TextMesh.h"

#include <cmath>

COMPONENT(CityProtectTime);

namespace {

constexpr int64_t Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;

struct Shown {
    std::string text;
    int64_t seconds; // until it changes
};

Shown Show(int64_t left)
{
    if (left >= Day) return {TimeText({{left / Day, 'D'}, {left % Day / Hour, 'H'}}), Hour};
    if (left >= Hour) return {TimeText({{left / Hour, 'H'}, {left % Hour / Minute, 'M'}}), Minute};
    if (left >= Minute) return {TimeText({{left / Minute, 'M'}, {left % Minute, 'S'}}), 1};
    return {TimeText({{left, 'S'}}), 1};
}

}

void CityProtectTime::ResetTime(int64_t t, double lastUpdateTime)
{
    if (lastUpdateTime == _lastUpdateTime) return;
    _lastUpdateTime = lastUpdateTime;
    _end = lastUpdateTime + static_cast<double>(t);
    // Otherwise the old timer would go on beside the new one.
    _next.Stop();
    SetTimeText();
}

// Not by a routine: the time goes on while the city is out of sight.
void CityProtectTime::SetTimeText()
{
    // Taken from the end anew, so late timers don't add up.
    const int64_t left = std::llround(_end - Clock::Now());
    const Shown now = Show(left);
    // True from one second down, also for an end already past. Longer times exceed their step: a
    // day has 86400 against 3600.
    const bool isOver = left <= now.seconds;
    if (const auto mesh = Owner().GetBelow<TextMesh>(true)) mesh->text = isOver ? "" : now.text;
    if (!isOver) _next = After(static_cast<double>(now.seconds), [this] { SetTimeText(); });
}
