#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace standin {

// Tables may count their dates from the start of the servers on: "now+2h" in place of 2026/12/24 10:30:00, or
// "$today+7d" from the midnight before it. Then a match is near whenever somebody plays. Writes them out, in the bytes
// of all tables.
void WriteDates(std::map<std::string, std::string>& tables, int64_t now);

// Between the two dates of a row.
bool IsNow(const std::string& start, const std::string& end);

}
