#pragma once

#include "engine/maths/Vector.h"

#include <optional>
#include <string_view>
#include <vector>

namespace engine {

// One line of a small text file, read word by word. Everything throws with the line when it finds something else.
class TextLine {
public:
    explicit TextLine(std::string_view text) : text(text), rest(text) {}

    // Empty at the end.
    std::string_view Word();
    float Number();
    std::vector<float> Numbers(size_t least, size_t most);
    Vector3 Place();
    // "#RRGGBB" or "#RRGGBBAA"
    Vector4 Colour();
    // The next word if it is a number.
    std::optional<float> TryNumber();
    [[noreturn]] void Fail(std::string_view reason) const;

private:
    std::string_view text, rest;
};

// All lines but the empty ones and those that begin with "# ".
std::vector<TextLine> TextLines(std::string_view text);

}
