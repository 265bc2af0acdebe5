/*
 * Reads, prints and judges the time in which something goes on, in milliseconds.
 */
#include "client/events/Span.h"

#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/names.h"
#include "engine/Log.h"

#include <fmt/chrono.h>

std::optional<Span> Span::Read(const std::string& startText, const std::string& endText)
{
    const auto from = UtilityTools::ReadDate(startText), to = UtilityTools::ReadDate(endText);
    if (from && to) return Span{*from, *to};
    Log::Once(LogLevel::Error, fmt::format("Something goes on from \"{}\" to \"{}\".", startText, endText));
    return {};
}

std::string Span::ToText(int64_t time)
{
    // gmtime adds no time zone, so the text shows the calendar time that the number already holds.
    return fmt::format("{:%Y-%m-%d %H:%M:%S}", fmt::gmtime(static_cast<std::time_t>(time / 1000)));
}

Span::State Span::GetState() const
{
    const int64_t now = ServerClock::Calendar();
    // The start belongs to the span and the end does not: at exactly end it is Ended.
    if (now < start) return Coming;
    return now < end ? Running : Ended;
}
