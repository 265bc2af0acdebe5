/*
 * Limits the volleys shown with one count for all callers, which grows with each volley allowed
 * and fades with time.
 */
#include "client/battle/view/PresenterPerfomanceHelper.h"

#include "client/battle/camera/Zoom.h"
#include "client/battle/objects/ActorManager.h"
#include "client/ui/panels/UIManager.h"
#include "engine/Clock.h"
#include "engine/maths/Random.h"

#include <algorithm>

constexpr int Free = 5, Most = 20, ForgottenASecond = 5;

bool PresenterPerfomanceHelper::CanShoot()
{
    static double _lastCheckTime = 0;
    static int _shootingCount = 0;
    if (!Zoom::IsNear() || UIManager::Instance()->Popuping()) return false;
    const double passed = Clock::Now() - _lastCheckTime;
    if (passed > 1 || passed < 0) {
        // After 2 seconds 10 are forgotten, so 18 become 8. A clock that went back clears the
        // count, and the cap of 60 keeps the conversion to int in range.
        const int forgotten = passed < 0 ? Most : int(std::min(passed, 60.0) * ForgottenASecond);
        _shootingCount = std::max(_shootingCount - forgotten, 0);
        _lastCheckTime = Clock::Now();
    }
    // The first 5 pass freely, from there to 20 about one in five does, and then none.
    if (_shootingCount >= Most || (_shootingCount >= Free && RandomShare() >= 0.2f)) return false;
    _shootingCount++;
    return true;
}
