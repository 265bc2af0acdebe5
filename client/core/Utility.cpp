/*
 * Turns seconds into at most two units, cutting smaller ones off without rounding.
 */
#include "client/core/Utility.h"

#include <fmt/format.h>

#include <cstdint>

std::string Utility::SecondsToTimeLeftString(double seconds)
{
    constexpr double Longest = 922337203685;
    // Negated so that NaN also ends here; the next check keeps the cast to int64_t within range.
    if (!(seconds > 0)) return "--";
    if (seconds > Longest) return "NA";
    const auto total = static_cast<int64_t>(seconds);
    const int64_t days = total / 86400, hours = total / 3600 % 24, minutes = total / 60 % 60;
    if (days > 0) return hours == 0 ? fmt::format("{}D", days) : fmt::format("{}D{}H", days, hours);
    if (hours > 0) return minutes == 0 ? fmt::format("{}H", hours) : fmt::format("{}H{}M", hours, minutes);
    return minutes == 0 ? fmt::format("{}S", total) : fmt::format("{}M{}S", minutes, total % 60);
}
