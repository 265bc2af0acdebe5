/*
 * Holds a duration in whole seconds and splits it into units. The Total methods count the whole
 * duration, the others what the next larger unit leaves: 90061 seconds are 25 total hours, or 1
 * day, 1 hour, 1 minute and 1 second.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

// A duration and its parts, which are cut and not rounded.
struct TimeSpan {
    static constexpr int64_t MostMilliseconds = 922337203685477;

    static TimeSpan OfMilliseconds(int64_t time)
    {
        // Input out of range is clamped without a sign of it; ask IsTooLong first where that
        // matters.
        return {std::clamp(time, -MostMilliseconds, MostMilliseconds) / 1000};
    }
    static TimeSpan OfSeconds(int64_t time)
    {
        return {std::clamp(time, -MostMilliseconds / 1000, MostMilliseconds / 1000)};
    }
    static constexpr bool IsTooLong(double seconds) { return std::abs(seconds) * 1000 > MostMilliseconds; }

    int64_t seconds;

    int64_t TotalHours() const { return seconds / 3600; }
    int64_t TotalMinutes() const { return seconds / 60; }
    int64_t Days() const { return seconds / 86400; }
    int64_t Hours() const { return seconds / 3600 % 24; }
    int64_t Minutes() const { return seconds / 60 % 60; }
    int64_t Seconds() const { return seconds % 60; }
};
