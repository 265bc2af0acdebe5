#pragma once

#include "engine/text/ReplaceAll.h"

#include <string>
#include <string_view>

// The lines "KEY,text" of a language file. There are no quotes: a text goes to the end of its line, further commas
// included. With `breaks` the two characters \n stand for a line break.
template <class Receive>
void ReadTexts(std::string_view lines, bool breaks, Receive receive)
{
    if (lines.starts_with("\xEF\xBB\xBF")) lines.remove_prefix(3);
    while (!lines.empty()) {
        const std::string_view line = lines.substr(0, lines.find('\n'));
        lines.remove_prefix(line.size() == lines.size() ? line.size() : line.size() + 1);
        const size_t comma = line.find(',');
        if (comma == line.npos || comma == 0) continue;
        std::string text(line.substr(comma + 1));
        if (breaks) ReplaceAll(text, "\\n", "\n");
        std::erase(text, '\r');
        receive(std::string(line.substr(0, comma)), std::move(text));
    }
}
