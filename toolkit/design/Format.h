#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

namespace ui {

// A moment in milliseconds since 1970, shown as its own calendar says (no time zone is applied).
struct Moment {
    int64_t milliseconds;
};

// Text with marks in it, for rich text. Every other text that is filled into one is shown as it is.
struct Marked {
    std::string text;
};

struct Argument {
    std::variant<int64_t, double, std::string, Moment, Marked> value;

    template <class T>
    requires std::is_integral_v<T> Argument(T number) : value(static_cast<int64_t>(number)) {}
    Argument(double number) : value(number) {}
    Argument(std::string text) : value(std::move(text)) {}
    Argument(std::string_view text) : value(std::string(text)) {}
    Argument(const char* text) : value(std::string(text)) {}
    Argument(Moment moment) : value(moment) {}
    Argument(Marked marked) : value(std::move(marked)) {}
};

// Fills placeholders: {0}, {0:D2}, {0:N0}, {0:F1}, {0:0.0}, {0:0%}, {0:yyyy-MM-dd}. One without its argument stays
// as it is. "{0} {0|one=unit|other=units}" takes the form that stands beside the number in the language of the texts.
std::string Format(std::string_view format, std::span<const Argument> arguments);
inline std::string Format(std::string_view format, std::initializer_list<Argument> arguments)
{
    return Format(format, std::span(arguments.begin(), arguments.size()));
}

// Fills "{name}" and "{name=default}". What the look-up does not know and has no default stays as it is.
std::string FillNames(std::string_view format,
                      const std::function<std::optional<std::string>(std::string_view)>& lookUp);

}
