#pragma once

#include "client/core/time/ServerDate.h"

#include <optional>
#include <string>

// From when to when something goes on, as ServerClock::Calendar.
struct Span {
    int64_t start = 0, end = 0;

    // Of a row's two times. None, with an error in the log, when one of them is no date.
    static std::optional<Span> Read(const std::string& start, const std::string& end);
    // 2026-01-31 20:00:00
    static std::string ToText(int64_t time);

    enum State { Ended, Running, Coming };
    State GetState() const;

    ServerDate FirstDay() const { return ServerDate::Of(start); }
    ServerDate LastDay() const { return ServerDate::Of(end); }
    // On any of these days.
    bool Touches(const ServerDate& first, const ServerDate& last) const
    {
        return FirstDay() <= last && LastDay() >= first;
    }
};
