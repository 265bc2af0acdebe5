#include "engine/model/TextLines.h"

#include "engine/maths/Colour.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <stdexcept>
#include <string>

namespace engine {

std::string_view TextLine::Word()
{
    rest.remove_prefix(std::min(rest.find_first_not_of(" \t\r"), rest.size()));
    const std::string_view word = rest.substr(0, rest.find_first_of(" \t\r"));
    rest.remove_prefix(word.size());
    return word;
}

std::optional<float> TextLine::TryNumber()
{
    const std::string_view before = rest, word = Word();
    float number = 0;
    const auto read = std::from_chars(word.data(), word.data() + word.size(), number);
    if (!word.empty() && read.ec == std::errc() && read.ptr == word.data() + word.size() && std::isfinite(number))
        return number;
    rest = before;
    return {};
}

float TextLine::Number()
{
    const std::optional<float> number = TryNumber();
    if (!number) Fail("lacks a number");
    return *number;
}

std::vector<float> TextLine::Numbers(size_t least, size_t most)
{
    std::vector<float> numbers;
    while (const std::optional<float> number = TryNumber())
        numbers.push_back(*number);
    if (numbers.size() < least || numbers.size() > most) Fail("has a wrong count of numbers");
    return numbers;
}

Vector3 TextLine::Place()
{
    const float x = Number(), y = Number(), z = Number();
    return {x, y, z};
}

Vector4 TextLine::Colour()
{
    const std::optional<engine::Colour> colour = engine::Colour::FromText(Word());
    if (!colour) Fail("lacks a colour");
    return {colour->r, colour->g, colour->b, colour->a};
}

void TextLine::Fail(std::string_view reason) const
{
    throw std::runtime_error("\"" + std::string(text) + "\" " + std::string(reason));
}

std::vector<TextLine> TextLines(std::string_view text)
{
    std::vector<TextLine> lines;
    while (!text.empty()) {
        const std::string_view line = text.substr(0, text.find('\n'));
        text.remove_prefix(std::min(line.size() + 1, text.size()));
        TextLine first(line);
        const std::string_view word = first.Word();
        if (!word.empty() && word != "#") lines.emplace_back(line);
    }
    return lines;
}

}
