#pragma once

#include "engine/Clock.h"

#include <cstdint>

namespace standin {

constexpr int64_t Minute = 60'000, Hour = 60 * Minute, Day = 24 * Hour; // milliseconds

// Milliseconds since 1970 (UTC), also on a clock that a test has in its hand.
inline int64_t Now()
{
    return engine::Clock::DeviceTime();
}

}
