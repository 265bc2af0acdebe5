#pragma once

#include <string>
#include <string_view>

// Without the blanks and line ends around it.
inline std::string Trim(std::string_view text)
{
    constexpr std::string_view Blanks = " \t\r\n";
    const size_t begin = text.find_first_not_of(Blanks);
    return begin == text.npos ? "" : std::string(text.substr(begin, text.find_last_not_of(Blanks) - begin + 1));
}
