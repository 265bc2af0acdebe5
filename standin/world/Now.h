#pragma once

#include <chrono>
#include <cstdint>

namespace standin {

// Milliseconds since 1970 (UTC).
inline int64_t Now()
{
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

}
