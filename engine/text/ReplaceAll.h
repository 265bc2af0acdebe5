#pragma once

#include <string>
#include <string_view>

// Goes on behind what it puts in, so that this is never replaced itself.
inline void ReplaceAll(std::string& text, std::string_view from, std::string_view to)
{
    for (size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size())
        text.replace(at, from.size(), to);
}
