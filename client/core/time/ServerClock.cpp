/*
 * Keeps the servers' time as a distance from Clock::Elapsed, which Set works out anew at each
 * call. Before the first Set, Now gives the device's time.
 */
#include "client/core/time/ServerClock.h"

#include "client/core/time/UtilityTools.h"
#include "engine/Clock.h"

#include <optional>

using engine::Clock;

// None before the first login.
static std::optional<int64_t> aheadOfElapsed;

int64_t ServerClock::Now()
{
    return aheadOfElapsed ? Clock::Elapsed() + *aheadOfElapsed : Clock::DeviceTime();
}

int64_t ServerClock::Calendar()
{
    return UtilityTools::UtcToServerTime(Now());
}

void ServerClock::Set(int64_t now)
{
    aheadOfElapsed = now - Clock::Elapsed();
}
