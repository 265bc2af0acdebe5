/*
 * Fills the brackets in a text, either from numbered arguments or from named values. FillBrackets
 * finds each pair and passes the inside to a callback: Format reads an index and then picks a word
 * form or lets Write choose by the argument's type, while FillNames asks a look-up and falls back
 * on the default. Numbers are first built as plain digits with '.', then grouped or padded. A
 * callback that returns nothing leaves its brackets in the text, so one of the two passes can
 * leave them for the other.
 */
#include "toolkit/design/Format.h"

#include "engine/maths/Vector.h"
#include "engine/text/Culture.h"
#include "engine/text/Isolate.h"

#include <fmt/chrono.h>
#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>

namespace ui {

namespace {

// Works from the point to the left, so that an insertion never shifts a place still to come:
// "1234567.5" is split at 4, then at 1. The sign is not counted, so "-123" gets no separator. The
// decimal point must still be '.'.
std::string Grouped(std::string digits)
{
    const size_t begin = digits.starts_with('-') ? 1 : 0;
    const size_t point = std::min(digits.find('.'), digits.size());
    for (size_t place = point; place > begin + 3;)
        digits.insert(place -= 3, engine::ThousandsSeparator());
    return digits;
}

// Away from zero at the half, as people round.
std::string Fixed(double number, int places)
{
    const double scale = std::pow(10., places);
    const double rounded = std::round(number * scale) / scale;
    // Adding 0. turns -0 into 0; otherwise -0.4 without places would read "-0". Where the scaling
    // overflows, the number is written unrounded.
    return fmt::format("{:.{}f}", std::isfinite(rounded) ? rounded + 0. : number, places);
}

// The fewest digits that read back as the same double; very large or small numbers come with an
// exponent.
std::string Shortest(double number)
{
    return fmt::format("{}", number);
}

// "0", "00", "0.0", "0.##", "#,##0", "0%"
std::string ByPattern(double number, std::string_view pattern)
{
    // Only the stretch from the first to the last '0' or '#' is the number; what stands around it
    // is copied. With "#,##0.0#", 1234.5 becomes "1234.50", loses its last zero and is then
    // grouped to 1 and 234.5.
    const size_t first = pattern.find_first_of("0#"), last = pattern.find_last_of("0#");
    if (first == pattern.npos) return std::string(pattern);
    const std::string_view digits = pattern.substr(first, last + 1 - first);
    // The sign itself is copied with the rest of the pattern: 0.25 in "0%" gives "25%".
    if (pattern.find('%') != pattern.npos) number *= 100;
    const size_t point = digits.find('.');
    const std::string_view whole = digits.substr(0, point);
    const std::string_view part = point == digits.npos ? std::string_view() : digits.substr(point + 1);
    std::string text = Fixed(number, static_cast<int>(part.size()));
    // Drops zeros only as far as the places marked '0' reach, and the point too when nothing is
    // left behind it: 2 in "0.##" goes from "2.00" to "2".
    if (part.ends_with('#')) {
        const size_t fixed = part.find('#');
        while (text.ends_with('0') && text.size() - text.find('.') - 1 > fixed)
            text.pop_back();
        if (text.ends_with('.')) text.pop_back();
    }
    // Zeros go in after the sign and before the grouping, which has to count them: -7 in "00"
    // gives "-07".
    const auto wanted = static_cast<size_t>(std::ranges::count(whole, '0'));
    const size_t begin = text.starts_with('-') ? 1 : 0;
    const size_t has = std::min(text.find('.'), text.size()) - begin;
    if (has < wanted) text.insert(begin, wanted - has, '0');
    if (whole.find(',') != whole.npos) text = Grouped(std::move(text));
    return fmt::format("{}{}{}", pattern.substr(0, first), text, pattern.substr(last + 1));
}

std::string PlainNumber(double number, bool isWhole, std::string_view how)
{
    if (!std::isfinite(number)) number = 0;
    const char kind = how.empty() ? 'G' : how[0];
    int places = -1;
    // One character, alone or with a number of up to two digits behind it, may be a standard
    // format. "N0" is one; "0.0" is not, as ".0" does not read as a whole number.
    const bool standard =
        how.size() < 4 && (how.size() < 2 || std::from_chars(how.data() + 1, how.data() + how.size(), places).ptr ==
                                                 how.data() + how.size());
    if (!standard) return ByPattern(number, how);
    switch (kind) {
    case 'D':
    case 'd':
        // D2 is the same as the pattern "00": 7 gives "07".
        return ByPattern(number, std::string(std::max(places, 1), '0'));
    case 'N':
    case 'n':
        return Grouped(Fixed(number, places < 0 ? 2 : places));
    case 'F':
    case 'f':
        return Fixed(number, places < 0 ? 2 : places);
    case 'P':
    case 'p':
        return Grouped(Fixed(number * 100, places < 0 ? 2 : places)) + "%";
    case 'X':
    case 'x':
        return fmt::format(fmt::runtime(kind == 'x' ? "{:0{}x}" : "{:0{}X}"), engine::ToLong(number),
                           std::max(places, 1));
    case 'G':
    case 'g':
        // Going back to an integer keeps large whole numbers from being written with an exponent.
        return isWhole ? fmt::format("{}", engine::ToLong(number)) : Shortest(number);
    default:
        // Short patterns such as "0" and "00" pass the test above as well and arrive here.
        return ByPattern(number, how);
    }
}

std::string Number(double number, bool isWhole, std::string_view how)
{
    std::string text = PlainNumber(number, isWhole, how);
    std::ranges::replace(text, '.', engine::DecimalPoint());
    return text;
}

// yyyy, yy, MM, M, dd, d, HH, H, mm, m, ss, s; all else stands as it is.
std::string Date(Moment moment, std::string_view how)
{
    if (how.empty()) how = "yyyy-MM-dd HH:mm:ss";
    const std::tm time = fmt::gmtime(static_cast<std::time_t>(moment.milliseconds / 1000));
    std::string text;
    for (size_t i = 0; i < how.size();) {
        // A run of one letter is one field, and its length is the least number of digits: in March
        // "MM" gives "03" and "M" gives "3".
        const size_t count = std::min(how.find_first_not_of(how[i], i), how.size()) - i;
        // Stays -1 for a character that is no field, and the run is then copied.
        int value = -1;
        switch (how[i]) {
        case 'y':
            value = count > 2 ? time.tm_year + 1900 : time.tm_year % 100;
            break;
        case 'M':
            value = time.tm_mon + 1;
            break;
        case 'd':
            value = time.tm_mday;
            break;
        case 'H':
            value = time.tm_hour;
            break;
        case 'm':
            value = time.tm_min;
            break;
        case 's':
            value = time.tm_sec;
            break;
        default:
            break;
        }
        if (value >= 0)
            text += fmt::format("{:0{}}", value, count);
        else
            text += how.substr(i, count);
        i += count;
    }
    return text;
}

std::string Write(const Argument& argument, std::string_view how)
{
    // Without a format the integer is written directly, since a double would lose digits beyond
    // 2^53.
    if (const auto* whole = std::get_if<int64_t>(&argument.value))
        return how.empty() ? fmt::format("{}", *whole) : Number(static_cast<double>(*whole), true, how);
    if (const auto* number = std::get_if<double>(&argument.value)) return Number(*number, false, how);
    if (const auto* moment = std::get_if<Moment>(&argument.value)) return Date(*moment, how);
    if (const auto* marked = std::get_if<Marked>(&argument.value)) return engine::Isolate(marked->text);
    return engine::Isolate(std::get<std::string>(argument.value));
}

// Numbers often come as texts. What is none takes the last form.
std::string_view FormBeside(const Argument& argument, std::string_view forms)
{
    int64_t number = 0;
    bool isWhole = false;
    if (const auto* whole = std::get_if<int64_t>(&argument.value)) {
        number = *whole;
        isWhole = true;
    } else if (const auto* text = std::get_if<std::string>(&argument.value)) {
        const char* end = text->data() + text->size();
        isWhole = std::from_chars(text->data(), end, number).ptr == end && !text->empty();
    }
    // Doubles and moments ask for "other" as well, even a double that holds 1.
    const std::string_view wanted = isWhole ? engine::PluralOf(number) : "other";
    for (;;) {
        const size_t end = forms.find('|'), equals = forms.find('=');
        const bool isLast = end == forms.npos;
        // The last form is taken whatever its name, which also ends the loop. For "other" in
        // "one=unit|other=units" the first form is cut off and "units" comes back. A form without
        // '=' is returned whole.
        if (isLast || forms.substr(0, equals) == wanted)
            return forms.substr(0, end).substr(equals == forms.npos ? 0 : equals + 1);
        forms.remove_prefix(end + 1);
    }
}

// Calls for what stands between each pair of brackets; what gives none stays as it is.
template <class Fill>
std::string FillBrackets(std::string_view format, Fill&& fill)
{
    std::string text;
    while (!format.empty()) {
        // A pair ends at the first closing bracket, so pairs can't be nested.
        const size_t begin = format.find('{'), end = begin == format.npos ? begin : format.find('}', begin);
        text += format.substr(0, begin);
        if (end == format.npos) {
            // An opening bracket that is never closed is copied with all that follows it.
            if (begin != format.npos) text += format.substr(begin);
            break;
        }
        const std::optional<std::string> filled = fill(format.substr(begin + 1, end - begin - 1));
        // What was filled in is not searched again, so brackets inside an argument stay plain
        // text.
        text += filled ? std::string_view(*filled) : format.substr(begin, end + 1 - begin);
        format.remove_prefix(end + 1);
    }
    return text;
}

}

std::string Format(std::string_view format, std::span<const Argument> arguments)
{
    return FillBrackets(format, [&](std::string_view inside) -> std::optional<std::string> {
        size_t index = 0;
        const auto [end, error] = std::from_chars(inside.data(), inside.data() + inside.size(), index);
        const std::string_view rest = inside.substr(static_cast<size_t>(end - inside.data()));
        // A name in place of an index, or an index beyond the arguments, leaves the brackets as
        // they are.
        if (error != std::errc() || index >= arguments.size()) return std::nullopt;
        if (rest.starts_with('|')) return std::string(FormBeside(arguments[index], rest.substr(1)));
        if (!rest.empty() && rest[0] != ':') return std::nullopt;
        return Write(arguments[index], rest.empty() ? rest : rest.substr(1));
    });
}

std::string FillNames(std::string_view format,
                      const std::function<std::optional<std::string>(std::string_view)>& lookUp)
{
    return FillBrackets(format, [&](std::string_view inside) -> std::optional<std::string> {
        // The name ends at the first '=', so a default may itself hold '=' or '|'. "{name=}" has
        // an empty default and vanishes when the name is unknown.
        const size_t equals = inside.find('=');
        if (inside.substr(0, equals).find('|') != inside.npos) return std::nullopt; // a form beside a number
        if (auto known = lookUp(inside.substr(0, equals))) return known;
        if (equals == inside.npos) return std::nullopt;
        return std::string(inside.substr(equals + 1));
    });
}

}
