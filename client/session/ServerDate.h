#pragma once

#include <compare>
#include <cstdint>

// A day as the servers' calendar shows it to players. The device's calendar and time zone mean nothing to the game.
struct ServerDate {
    int32_t year = 0;
    int32_t month = 0; // from 1
    int32_t day = 0;   // from 1

    auto operator<=>(const ServerDate&) const = default;

    static ServerDate Today();
    // Of a time like GameLobbyManager::ServerDateTimeNow.
    static ServerDate Of(int64_t milliseconds);

    // When it begins, as ServerDateTimeNow.
    int64_t Begin() const;
    int32_t DaysInMonth() const;
    // 0 for Sunday.
    int32_t Weekday() const;

    // Of a time like ServerDateTimeNow, what GameLobbyManager::ServerTime will say then: for a Countdown.
    static int64_t ToServerTime(int64_t milliseconds);
    // The next midnight in the same way.
    static int64_t EndOfToday() { return ToServerTime(Today().Begin() + 86400000); }
};
