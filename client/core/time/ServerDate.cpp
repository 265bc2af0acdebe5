/*
 * Converts between calendar days and milliseconds of two kinds: calendar time, in which each day
 * begins at a multiple of Day, and the time of ServerClock::Now, which differs from it by the
 * servers' offset. ToServerTime leads from the first to the second.
 */
#include "client/core/time/ServerDate.h"

#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"

#include <chrono>

using namespace std::chrono;

static constexpr int64_t Day = 24 * 60 * 60 * 1000;

static year_month_day ToCalendar(const ServerDate& date)
{
    return {std::chrono::year(date.year), std::chrono::month(static_cast<unsigned>(date.month)),
            std::chrono::day(static_cast<unsigned>(date.day))};
}

ServerDate ServerDate::Today()
{
    return Of(ServerClock::Calendar());
}

ServerDate ServerDate::Of(int64_t time)
{
    // Rounds down and not towards zero, so that -1 falls on 31 December 1969 and not on 1 January
    // 1970.
    const year_month_day date{floor<days>(sys_time<milliseconds>(milliseconds(time)))};
    return {int(date.year()), static_cast<int32_t>(unsigned(date.month())), static_cast<int32_t>(unsigned(date.day()))};
}

int64_t ServerDate::Begin() const
{
    return sys_days(ToCalendar(*this)).time_since_epoch().count() * Day;
}

int32_t ServerDate::DaysInMonth() const
{
    const year_month_day date = ToCalendar(*this);
    return static_cast<int32_t>(unsigned(year_month_day_last(date.year() / date.month() / last).day()));
}

int32_t ServerDate::Weekday() const
{
    return static_cast<int32_t>(weekday(sys_days(ToCalendar(*this))).c_encoding());
}

int64_t ServerDate::ToServerTime(int64_t time)
{
    // UtcToServerTime(0) is the bare offset, so subtracting it undoes that conversion.
    return time - UtilityTools::UtcToServerTime(0);
}

int64_t ServerDate::EndOfToday()
{
    return ToServerTime(Today().Begin() + Day);
}

std::optional<int64_t> ReadServerDate(std::string_view text)
{
    const auto date = UtilityTools::ReadDate(text);
    return date ? std::optional(ServerDate::ToServerTime(*date)) : date;
}
