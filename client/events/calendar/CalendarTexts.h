/*
 * Builds localization keys from numbers and returns their texts; month 3 asks for
 * CALENDAR_MONTHTITLE_3.
 */
#pragma once

#include "client/core/texts/Localization.h"

// What months and days are called.
namespace CalendarTexts {

inline std::string Month(int32_t month)
{
    return Localization::Get("CALENDAR_MONTHTITLE_" + std::to_string(month));
}
// 0 is Sunday.
inline std::string Weekday(int32_t day)
{
    // The day indexes this array directly, so it has to be from 0 to 6.
    static constexpr const char* Keys[] = {"CALENDAR_WEEK_Sunday",    "CALENDAR_WEEK_Monday",   "CALENDAR_WEEK_Tuesday",
                                           "CALENDAR_WEEK_Wednesday", "CALENDAR_WEEK_Thursday", "CALENDAR_WEEK_Friday",
                                           "CALENDAR_WEEK_Saturday"};
    return Localization::Get(Keys[day]);
}

}
