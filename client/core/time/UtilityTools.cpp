/*
 * Turns durations and moments into texts for players, and date texts into moments. The duration
 * methods split their input with TimeSpan and differ in the units they show and in taking seconds
 * or milliseconds. Moments are milliseconds since 1970: OnDevice shifts them to the device's zone
 * for display and for comparing days, UtcToServerTime to the servers' calendar. ReadDate applies
 * no zone, so its result is still calendar time.
 */
#include "client/core/time/UtilityTools.h"

#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/texts/NumberText.h"
#include "client/core/time/TimeSpan.h"
#include "client/core/time/TimeText.h"
#include "config/tables/Lists.h"
#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/text/Trim.h"
#include "toolkit/design/Format.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <vector>

namespace date = std::chrono;

// --- Durations

std::string UtilityTools::SetTimeText(int64_t& waitTime, int64_t seconds, bool noHours)
{
    // waitTime grows with the duration: 1 while seconds are shown, 60 from an hour on and 3600
    // from a day on.
    waitTime = 1;
    if (seconds <= 0) return "--";
    // Has to come before OfSeconds, which would clamp the value and show a wrong duration.
    if (TimeSpan::IsTooLong(static_cast<double>(seconds))) {
        Log::Error("Nobody waits for {} seconds.", seconds);
        return "";
    }
    const TimeSpan time = TimeSpan::OfSeconds(seconds);
    if (time.Days() > 0) {
        waitTime = 3600;
        // 93600 seconds give 1D2H, or 1D with noHours; an even 86400 gives 1D in both cases.
        return noHours || time.Hours() == 0 ? TimeText({{time.Days(), 'D'}})
                                            : TimeText({{time.Days(), 'D'}, {time.Hours(), 'H'}});
    }
    if (time.Hours() > 0) {
        waitTime = 60;
        return TimeText({{time.Hours(), 'H'}, {time.Minutes(), 'M'}});
    }
    return time.Minutes() > 0 ? TimeText({{time.Minutes(), 'M'}, {time.Seconds(), 'S'}})
                              : TimeText({{time.Seconds(), 'S'}});
}

std::string UtilityTools::SetTimeText(int64_t seconds)
{
    int64_t waitTime = 0;
    return SetTimeText(waitTime, seconds);
}

std::string UtilityTools::TimeParseToHmOrMs(int64_t seconds)
{
    const TimeSpan time = TimeSpan::OfSeconds(seconds);
    // Hours are not cut at a day: 90000 seconds give 25H00M, and 75 seconds give 01M15S.
    return time.TotalHours() > 0 ? TimeText({{time.TotalHours(), 'H', 2}, {time.Minutes(), 'M', 2}})
                                 : TimeText({{time.TotalMinutes(), 'M', 2}, {time.Seconds(), 'S', 2}});
}

static std::string WithColons(const TimeSpan& time)
{
    return ui::Format("{0:D2}:{1:D2}:{2:D2}", {time.TotalHours(), time.Minutes(), time.Seconds()});
}

std::string UtilityTools::VideoTimeParse(int64_t seconds)
{
    const TimeSpan time = TimeSpan::OfSeconds(seconds);
    return time.TotalHours() > 0 ? WithColons(time)
                                 : ui::Format("{0:D2}:{1:D2}", {time.TotalMinutes(), time.Seconds()});
}

std::string UtilityTools::TimeParseToHMS(int64_t seconds)
{
    return WithColons(TimeSpan::OfSeconds(seconds));
}

// Takes milliseconds, unlike TimeParseToHMS, whose name differs only in case: 3661000 here and
// 3661 there both give 01:01:01.
std::string UtilityTools::TimeParseToHms(int64_t milliseconds)
{
    return WithColons(TimeSpan::OfMilliseconds(milliseconds));
}

std::string UtilityTools::TimeParseToDHOrHM(int64_t milliseconds)
{
    const TimeSpan time = TimeSpan::OfMilliseconds(milliseconds);
    return time.Days() > 0 ? TimeText({{time.Days(), 'D', 2}, {time.Hours(), 'H', 2}})
                           : TimeText({{time.Hours(), 'H', 2}, {time.Minutes(), 'M', 2}});
}

std::string UtilityTools::TimeParseTod_h_m_s(int64_t milliseconds)
{
    const TimeSpan time = TimeSpan::OfMilliseconds(milliseconds);
    // Hours within the day, since the days stand before them: 90061000 gives 1D 01:01:01.
    const std::string ofDay = ui::Format("{0:D2}:{1:D2}:{2:D2}", {time.Hours(), time.Minutes(), time.Seconds()});
    return time.Days() > 0 ? TimeText({{time.Days(), 'D'}}) + ' ' + ofDay : ofDay;
}

std::string UtilityTools::TimeParseToDHMOrHMOrM(int64_t seconds)
{
    const TimeSpan time = TimeSpan::OfSeconds(seconds);
    // From a day on the minutes are dropped. Less than a minute gives 0M.
    if (time.Days() > 0) return TimeText({{time.Days(), 'D'}, {time.Hours(), 'H'}});
    return time.Hours() > 0 ? TimeText({{time.Hours(), 'H'}, {time.Minutes(), 'M'}})
                            : TimeText({{time.Minutes(), 'M'}});
}

std::string UtilityTools::TimeParseToDOrHOrMOrS(int64_t seconds)
{
    const TimeSpan time = TimeSpan::OfSeconds(seconds);
    if (time.Days() > 0) return TimeText({{time.Days(), 'D'}});
    if (time.Hours() > 0) return TimeText({{time.Hours(), 'H'}});
    if (time.Minutes() > 0) return TimeText({{time.Minutes(), 'M'}});
    // Zero and negative durations fail all the tests above and end here too, as "-1".
    return time.Seconds() > 0 ? TimeText({{time.Seconds(), 'S'}}) : "-1";
}

// Names only the largest unit that is not zero, given the keys of three texts. Less than a minute
// comes out as 0 of the minutes text.
static std::string InWords(int64_t seconds, const char* days, const char* hours, const char* minutes)
{
    const TimeSpan time = TimeSpan::OfSeconds(seconds);
    if (time.Days() > 0) return WithValue(days, time.Days());
    if (time.Hours() > 0) return WithValue(hours, time.Hours());
    return WithValue(minutes, time.Minutes());
}

std::string UtilityTools::TimeParseToDayOrHourOrMinute(int64_t seconds)
{
    return InWords(seconds, "Unit_Day", "Unit_Hour", "Unit_Minute");
}

std::string UtilityTools::TimeParseToDayOrHourOrMinuteBefore(int64_t seconds)
{
    return InWords(seconds, "Friends_Offline_Days", "Friends_Offline_Hours", "Friends_Offline_minutes");
}

// --- Moments

int64_t UtilityTools::UtcToServerTime(int64_t milliseconds)
{
    return milliseconds + int64_t{Session::ServerTimeOffsetHours} * 3600000;
}

// The result is the device's local time in the guise of a sys_time, so that floor<days> cuts at
// local midnight. The zone is in minutes and is asked for at the moment itself.
static date::sys_time<date::milliseconds> OnDevice(int64_t time)
{
    return date::sys_time<date::milliseconds>(date::milliseconds(time) + date::minutes(Clock::DeviceZone(time)));
}

std::string UtilityTools::GetFormatTimeText(int64_t time, bool isShowUtc)
{
    constexpr const char* Months[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                      "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
    const auto local = OnDevice(time);
    const auto today = date::floor<date::days>(local);
    const date::year_month_day day(today);
    const TimeSpan clock = TimeSpan::OfMilliseconds((local - today).count());
    const std::string text = fmt::format("{}.{}  {}:{:02}", Months[unsigned(day.month()) - 1], unsigned(day.day()),
                                         clock.Hours(), clock.Minutes());
    if (!isShowUtc) return text;
    const int zone = Clock::DeviceZone(time);
    // The sign is printed apart, hence the absolute values: a zone of -210 minutes gives (UTC
    // -03:30).
    return fmt::format("{} (UTC {}{:02}:{:02})", text, zone > 0 ? '+' : '-', std::abs(zone) / 60, std::abs(zone) % 60);
}

// Counts full days that have passed, not changes of date: from 23:00 to 01:00 is 0, though toDay
// differs by 1.
int32_t UtilityTools::GetDaysBetweenTimestamp(int64_t startTime, int64_t endTime)
{
    return static_cast<int32_t>((endTime - startTime) / MILLIS_IN_DAY);
}

int64_t UtilityTools::toDay(int64_t millis)
{
    return date::floor<date::days>(OnDevice(millis)).time_since_epoch().count();
}

bool UtilityTools::isSameDayOfMillis(int64_t ms1, int64_t ms2)
{
    return toDay(ms1) == toDay(ms2);
}

std::optional<int64_t> UtilityTools::ReadDate(std::string_view text)
{
    std::string parts = Trim(text);
    // With one separator for all parts, "2024/3/5 14:30" and "2024-3-5T14:30" both split into
    // 2024, 3, 5, 14, 30.
    std::ranges::replace_if(
        parts, [](char each) { return each == '/' || each == ' ' || each == ':' || each == 'T'; }, '-');
    const bool isMorning = parts.ends_with("-AM"), hasHalf = isMorning || parts.ends_with("-PM");
    if (hasHalf) parts.resize(parts.size() - 3);
    std::vector<int32_t> numbers;
    for (const std::string& part : config::Split(parts, '-')) {
        const std::optional<int32_t> number = config::ReadInt(part);
        if (!number || *number < 0) return {};
        numbers.push_back(*number);
    }
    if (numbers.size() < 3 || numbers.size() > 6) return {};
    // Parts of the time that are not given count as zero, so a date alone means its midnight.
    numbers.resize(6);
    // Turns 3, 5, 2024 into 2024, 3, 5 and leaves the time in place. A first number up to 12 is
    // therefore never taken as a year.
    if (numbers[0] <= 12) std::rotate(numbers.begin(), numbers.begin() + 2, numbers.begin() + 3); // the month is first
    if (hasHalf) {
        if (numbers[3] < 1 || numbers[3] > 12) return {};
        // 12 AM becomes 0, 12 PM stays 12 and 3 PM becomes 15. The check before it also refuses AM
        // or PM without an hour.
        numbers[3] = numbers[3] % 12 + (isMorning ? 0 : 12);
    }
    const date::year_month_day day{date::year(numbers[0]), date::month(numbers[1]), date::day(numbers[2])};
    // ok() refuses days that the month does not have, such as 30 February.
    if (!day.ok() || numbers[3] > 23 || numbers[4] > 59 || numbers[5] > 59) return {};
    const int64_t days = date::sys_days(day).time_since_epoch().count();
    // days has 64 bits, which keeps the sum from overflowing. "1970-01-02 01:00" is 86400 + 3600
    // seconds, so 90000000.
    return (days * 86400 + numbers[3] * 3600 + numbers[4] * 60 + numbers[5]) * 1000;
}

std::string UtilityTools::GetFormatNum(int32_t num)
{
    return ui::Format("{0:N0}", {num});
}
