#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace content {

// A line "KEY,text" of a file in texts/.
struct Text {
    int line;
    std::string key, shown;
};

// Whoever edits such a file as a table gets quotes around texts with commas: they are no part of the text.
std::vector<Text> TextsIn(std::string_view file);

}
