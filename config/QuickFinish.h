#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>

namespace config {

// The diamonds for which research that takes so long ends at once.
inline int32_t QuickFinishCost(int64_t seconds)
{
    constexpr int64_t Minute = 60, Hour = 3600, Day = 86400;
    if (seconds < 1) return 0;
    if (seconds <= Minute) return 2;
    const int64_t pairs =
        seconds <= Hour ? 19 * (seconds - Minute) / (Hour - Minute) + 1 : 240 * (seconds - Hour) / (Day - Hour) + 20;
    return static_cast<int32_t>(std::min<int64_t>(2 * pairs, std::numeric_limits<int32_t>::max()));
}

}
