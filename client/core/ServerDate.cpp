/*
 * Reads the date, then takes off UtcToServerTime(0); text that is no date gives none.
 */
#include "client/core/ServerDate.h"

#include "client/core/UtilityTools.h"

std::optional<int64_t> ReadServerDate(std::string_view text)
{
    const auto date = UtilityTools::ReadDate(text);
    return date ? std::optional(*date - UtilityTools::UtcToServerTime(0)) : date;
}
