#pragma once

#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"

#include <algorithm>

// How long ago a role was last online. The lobby has the time in seconds or in milliseconds; of members of the alliance
// it doesn't know it.
inline std::string LastSeen(int64_t lastLoginTime)
{
    constexpr int64_t LastSecond = 100'000'000'000; // in the year 5138
    if (lastLoginTime <= 0) return "";
    const int64_t login = lastLoginTime > LastSecond ? lastLoginTime / 1000 : lastLoginTime;
    return UtilityTools::TimeParseToDayOrHourOrMinuteBefore(std::max<int64_t>(0, ServerClock::Now() / 1000 - login));
}
