#pragma once

#include <cstdint>
#include <limits>
#include <string>

// Something that has an effect for a time.
struct BuffInfoItem {
    static constexpr int64_t NoTime = std::numeric_limits<int64_t>::min();

    std::string Name;
    std::string Tips;
    std::string IconName;
    // 0 or less: it doesn't end. NoTime: nothing is said about time.
    int64_t LeftTime = NoTime;
};
