/*
 * Formats remaining seconds as short texts and reads dates from table cells. The formatters use
 * integer division, so smaller units are cut off, not rounded. ReadDate brings the separators to
 * one form, checks the parts and counts milliseconds without shifting any time zone.
 */
#include "client/core/UtilityTools.h"

#include "config/tables/Lists.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <vector>

std::string UtilityTools::SetTimeText(int64_t& waitTime, int64_t seconds, bool noHours)
{
    const int64_t days = seconds / 86400, hours = seconds / 3600 % 24, minutes = seconds / 60 % 60;
    // Follows the smallest unit shown: 90061 seconds read 1D1H and give 3600. Set before the early
    // return, so it is 1 with "--".
    waitTime = days > 0 ? 3600 : hours > 0 ? 60 : 1;
    if (seconds < 1) return "--";
    if (days > 0) return noHours || hours == 0 ? fmt::format("{}D", days) : fmt::format("{}D{}H", days, hours);
    if (hours > 0) return fmt::format("{}H{}M", hours, minutes);
    return minutes > 0 ? fmt::format("{}M{}S", minutes, seconds % 60) : fmt::format("{}S", seconds);
}

std::string UtilityTools::SetTimeText(int64_t seconds)
{
    int64_t waitTime = 0;
    return SetTimeText(waitTime, seconds);
}

std::string UtilityTools::TimeParseToDHMOrHMOrM(int64_t seconds)
{
    const int64_t days = seconds / 86400, hours = seconds / 3600 % 24, minutes = seconds / 60 % 60;
    if (days > 0) return fmt::format("{}D{}H", days, hours);
    return hours > 0 ? fmt::format("{}H{}M", hours, minutes) : fmt::format("{}M", minutes);
}

std::optional<int64_t> UtilityTools::ReadDate(std::string_view text)
{
    std::string parts(text);
    // With one separator left, both notations split alike.
    std::ranges::replace_if(parts, [](char each) { return each == '/' || each == ' ' || each == ':'; }, '-');
    std::vector<int32_t> numbers;
    for (const std::string& part : config::Split(parts, '-')) {
        const std::optional<int32_t> number = config::ReadInt(part);
        if (!number || *number < 0) return {};
        numbers.push_back(*number);
    }
    if (numbers.size() < 3 || numbers.size() > 6) return {};
    // Missing hours, minutes and seconds become 0, so a bare date means midnight.
    numbers.resize(6);
    namespace time = std::chrono;
    const time::year_month_day date{time::year(numbers[0]), time::month(numbers[1]), time::day(numbers[2])};
    // ok() knows the months' lengths and leap years: 2026-02-30 is refused.
    if (!date.ok() || numbers[3] > 23 || numbers[4] > 59 || numbers[5] > 59) return {};
    const int64_t days = time::sys_days(date).time_since_epoch().count();
    // The 64-bit days widen the whole sum: 1970/1/2 1:00:00 gives (86400 + 3600) * 1000 =
    // 90000000.
    return (days * 86400 + numbers[3] * 3600 + numbers[4] * 60 + numbers[5]) * 1000;
}
