#pragma once

#include <string>
#include <string_view>

namespace engine {

// Of the letters that people mix up in the names of files and assets. All others stay as they are, on every device.
inline std::string SmallLetters(std::string_view text)
{
    std::string small(text);
    for (char& letter : small)
        if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
    return small;
}

}
