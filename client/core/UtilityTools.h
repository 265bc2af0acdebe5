#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

class UtilityTools {
public:
    // Time that is left: 2D3H, 1H5M, 4M0S, 7S, and "--" when there is none. `waitTime` is how many seconds it stays true.
    static std::string SetTimeText(int64_t& waitTime, int64_t seconds, bool noHours = false);
    static std::string SetTimeText(int64_t seconds);
    // Without seconds: 2D0H, 1H5M, 0M.
    static std::string TimeParseToDHMOrHMOrM(int64_t seconds);

    // Of a table's cell, "2026-01-31 20:00:00" or "2026/1/31 20:00:00", in milliseconds since 1970 in the cell's own
    // time zone. None when it is no date.
    static std::optional<int64_t> ReadDate(std::string_view text);
};
