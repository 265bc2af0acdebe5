#pragma once

#include <cstdint>

// What an action costs: goods, or time when there is no type.
struct ConsumeData {
    int32_t GoodType = 0;
    int32_t ConsumeCount = 0; // of time: seconds
    int32_t OwnerCount = 0;

    bool IsLacking() const { return GoodType > 0 && ConsumeCount > OwnerCount; }
};
