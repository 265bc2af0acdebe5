/*
 * Turns each finding into one line of text that begins with its file, and keeps faults and
 * warnings in separate lists, in the order they came.
 */
#include "tools/content/Faults.h"

#include <fmt/format.h>

namespace content {

void Faults::Add(std::string_view file, int line, std::string_view what)
{
    faults.push_back(fmt::format("{}:{}: {}", file, line, what));
}

void Faults::Add(std::string_view file, std::string_view what)
{
    // No space after the colon, because the line number follows at once: "maps/X.txt" and "12:
    // ..." become "maps/X.txt:12: ...".
    faults.push_back(fmt::format("{}:{}", file, what));
}

void Faults::Warn(std::string_view file, int line, std::string_view what)
{
    warnings.push_back(fmt::format("{}:{}: warning: {}", file, line, what));
}

}
