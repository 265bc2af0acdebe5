#include "client/core/time/ServerDate.h"

#include "client/core/time/UtilityTools.h"

std::optional<int64_t> ReadServerDate(std::string_view text)
{
    const auto date = UtilityTools::ReadDate(text);
    return date ? std::optional(*date - UtilityTools::UtcToServerTime(0)) : date;
}
