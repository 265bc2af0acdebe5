/*
 * Adds the zone's minutes to the UTC seconds, so that gmtime yields local fields.
 */
#include "client/core/LocalTime.h"

#include "engine/Clock.h"

#include <fmt/chrono.h>

std::tm LocalTime()
{
    using engine::Clock;
    return fmt::gmtime(static_cast<std::time_t>(Clock::DeviceTime() / 1000 + Clock::DeviceZone() * 60));
}
