#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Times as players read them. Letters stand for days, hours, minutes and seconds: 2D3H, 1H5M.
class UtilityTools {
public:
    // Time that is left: 2D3H, 1H5M, 4M0S, 7S, and "--" when there is none. It stays true for `waitTime` seconds.
    static std::string SetTimeText(int64_t& waitTime, int64_t seconds, bool noHours = false);
    static std::string SetTimeText(int64_t seconds);
    // So long that nobody counts the days.
    static bool IsForEver(int64_t milliseconds) { return milliseconds >= 99 * MILLIS_IN_DAY; }

    // With two digits each: 25H01M or 59M59S; 25:01:01 or 59:59; 25:01:01 always, the last of them in milliseconds.
    static std::string TimeParseToHmOrMs(int64_t seconds);
    static std::string VideoTimeParse(int64_t seconds);
    static std::string TimeParseToHMS(int64_t seconds);
    static std::string TimeParseToHms(int64_t milliseconds);
    // 01D01H or 01H01M; 1D 01:01:01 or 01:01:01.
    static std::string TimeParseToDHOrHM(int64_t milliseconds);
    static std::string TimeParseTod_h_m_s(int64_t milliseconds);
    // Without seconds: 2D0H, 1H5M, 0M.
    static std::string TimeParseToDHMOrHMOrM(int64_t seconds);
    // The largest part alone: 1D, 1H, 1M, 1S. "-1" when there is no time left.
    static std::string TimeParseToDOrHOrMOrS(int64_t seconds);
    // The same down to minutes, in words of the player's language; "before" is for what is past: 3 hours ago.
    static std::string TimeParseToDayOrHourOrMinute(int64_t seconds);
    static std::string TimeParseToDayOrHourOrMinuteBefore(int64_t seconds);

    // Times are milliseconds since 1970 (UTC).
    static constexpr int64_t MILLIS_IN_DAY = 86400000;
    // The same moment as the servers' calendar shows it, still in milliseconds since 1970.
    static int64_t UtcToServerTime(int64_t milliseconds);
    // By the device's calendar: Jan.5  9:05 (UTC +08:00).
    static std::string GetFormatTimeText(int64_t time, bool isShowUtc);
    static int32_t GetDaysBetweenTimestamp(int64_t startTime, int64_t endTime);
    static int64_t toDay(int64_t millis);
    static bool isSameDayOfMillis(int64_t ms1, int64_t ms2);

    // Of a table's cell, "2026-01-31 20:00:00", "2026/1/31 20:00" or "1/31/2026 8:00:00 PM", in milliseconds since 1970
    // in the cell's own time zone. None when it is no date.
    static std::optional<int64_t> ReadDate(std::string_view text);

    static std::string GetFormatNum(int32_t num); // 1,234,567
};
