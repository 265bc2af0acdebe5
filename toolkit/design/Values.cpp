/*
 * Parses attribute texts strictly: a text must match as a whole, or Refuse throws
 * std::invalid_argument quoting it. ReadWhole and ReadPair build on ReadNumber, and ReadPair also
 * on Split, so they share its rules.
 */
#include "toolkit/design/Values.h"

#include "toolkit/design/Theme.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <stdexcept>

namespace ui {

namespace {

[[noreturn]] void Refuse(std::string_view text, std::string_view wanted)
{
    throw std::invalid_argument(fmt::format("\"{}\" is no {}", text, wanted));
}

}

float ReadNumber(std::string_view text)
{
    float number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // from_chars stops at the first character that does not fit, so "12px" is caught by the end
    // check. It also accepts "inf" and "nan", which only isfinite refuses.
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(number)) Refuse(text, "number");
    return number;
}

int ReadWhole(std::string_view text)
{
    return engine::ToInt(ReadNumber(text));
}

bool ReadBool(std::string_view text)
{
    if (text != "true" && text != "false") Refuse(text, "\"true\" or \"false\"");
    return text == "true";
}

engine::Vector2 ReadPair(std::string_view text)
{
    const auto parts = Split(text);
    if (parts.empty() || parts.size() > 2) Refuse(text, "pair of numbers");
    // With one part, front and back are the same, so "5" gives 5 and 5.
    return {ReadNumber(parts.front()), ReadNumber(parts.back())};
}

engine::Colour ReadColour(std::string_view text)
{
    if (text.starts_with('#')) {
        if (auto colour = engine::Colour::FromText(text)) return *colour;
    } else if (const engine::Colour* colour = Theme::FindColour(text)) {
        return *colour;
    }
    Refuse(text, "colour");
}

size_t FindWord(std::string_view text, std::initializer_list<std::string_view> words)
{
    const auto found = std::ranges::find(words, text);
    if (found == words.end()) Refuse(text, fmt::format("one of: {}", fmt::join(words, ", ")));
    return static_cast<size_t>(found - words.begin());
}

std::vector<std::string_view> Split(std::string_view text, std::string_view dividers)
{
    std::vector<std::string_view> parts;
    // Runs of dividers count as one: "a, b" gives "a" and "b", and dividers alone give nothing.
    // The parts are views into the text, which must outlive them.
    for (size_t begin = text.find_first_not_of(dividers); begin != text.npos;) {
        const size_t end = std::min(text.find_first_of(dividers, begin), text.size());
        parts.push_back(text.substr(begin, end - begin));
        begin = text.find_first_not_of(dividers, end);
    }
    return parts;
}

}
