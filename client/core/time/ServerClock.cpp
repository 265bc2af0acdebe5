#include "client/core/time/ServerClock.h"

#include "client/core/time/UtilityTools.h"
#include "engine/Clock.h"

static int64_t aheadOfDevice = 0;

int64_t ServerClock::Now()
{
    return engine::Clock::DeviceTime() + aheadOfDevice;
}

int64_t ServerClock::Calendar()
{
    return UtilityTools::UtcToServerTime(Now());
}

void ServerClock::Set(int64_t now)
{
    aheadOfDevice = now - engine::Clock::DeviceTime();
}
