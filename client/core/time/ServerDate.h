#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

// The moment that a table's cell means by the servers' calendar, in milliseconds since 1970 (UTC). None when it is no
// date; see UtilityTools::ReadDate.
std::optional<int64_t> ReadServerDate(std::string_view text);
