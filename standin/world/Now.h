#pragma once

#include <chrono>
#include <cstdint>

namespace standin {

constexpr int64_t Minute = 60'000, Hour = 60 * Minute, Day = 24 * Hour; // milliseconds

// Milliseconds since 1970 (UTC).
inline int64_t Now()
{
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

}
