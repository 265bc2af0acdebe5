/*
 * Joins counts and unit letters into one text. A letter without a text under its TIME_ key is
 * shown as it is.
 */
#include "client/core/time/TimeText.h"

#include "client/core/texts/Localization.h"

#include <fmt/format.h>

#include <cstdlib>

std::string TimeUnit(char unit)
{
    std::string text;
    return Localization::GetById(std::string("TIME_") + unit, text) ? text : std::string(1, unit);
}

std::string TimeText(std::initializer_list<TimePart> parts)
{
    std::string text;
    // The sign is written apart from the padded digits: -5 with two digits gives -05.
    for (const TimePart& part : parts)
        text += fmt::format("{}{:0{}}{}", part.count < 0 ? "-" : "", std::abs(part.count), part.digits,
                            TimeUnit(part.unit));
    return text;
}
