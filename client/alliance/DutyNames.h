#pragma once

#include <cstdint>
#include <string>

// What an alliance calls its members, by GangDuty.
class DutyNames {
public:
    static std::string GetDutyName(int32_t duty);
    // The key of that text; none for a duty that there isn't.
    static const char* GetDutyKey(int32_t duty);
};
