#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string_view>

// A day as the servers' calendar shows it to players. The device's calendar and time zone mean nothing to the game.
struct ServerDate {
    int32_t year = 0;
    int32_t month = 0; // from 1
    int32_t day = 0;   // from 1

    auto operator<=>(const ServerDate&) const = default;

    static ServerDate Today();
    // Of a time like ServerClock::Calendar.
    static ServerDate Of(int64_t milliseconds);

    // When it begins, as ServerClock::Calendar.
    int64_t Begin() const;
    int32_t DaysInMonth() const;
    // 0 for Sunday.
    int32_t Weekday() const;

    // Of a time like ServerClock::Calendar, what ServerClock::Now will say then: for a Countdown.
    static int64_t ToServerTime(int64_t milliseconds);
    // The next midnight in the same way.
    static int64_t EndOfToday();
};

// The moment that a table's cell means by the servers' calendar, as ServerClock::Now will say it. None when it is no
// date; see UtilityTools::ReadDate.
std::optional<int64_t> ReadServerDate(std::string_view text);
