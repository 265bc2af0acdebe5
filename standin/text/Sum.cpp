/*
 * Works a sum out from left to right, eating the text in `rest` from the front. Reckon adds up
 * products, Product multiplies factors, and Factor reads either a number or a name, so * binds
 * tighter than + and -. What a name stands for is reckoned as a sum of its own.
 */
#include "standin/text/Sum.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

namespace standin {

static constexpr std::string_view NameEnds = "+-*";

static int64_t Milliseconds(char unit)
{
    switch (unit) {
    case 's':
        return 1000;
    case 'm':
        return 60'000;
    case 'h':
        return 3'600'000;
    case 'd':
        return 86'400'000;
    default:
        return 0;
    }
}

bool Sum::Take(char sign)
{
    if (!rest.starts_with(sign)) return false;
    rest.remove_prefix(1);
    return true;
}

template <class Number>
Number Sum::Reckon()
{
    // A leading minus covers the whole first product: "-2*3+10" is -6 + 10 = 4.
    Number sum = Take('-') ? -Product<Number>() : Product<Number>();
    while (!rest.empty())
        if (Take('+'))
            sum += Product<Number>();
        else if (Take('-'))
            sum -= Product<Number>();
        else
            throw std::invalid_argument("no number");
    return sum;
}

template <class Number>
Number Sum::Product()
{
    Number product = Factor<Number>();
    while (Take('*'))
        product *= Factor<Number>();
    return product;
}

template <class Number>
Number Sum::Factor()
{
    if (rest.starts_with('$') || rest.starts_with("now")) {
        // Without an operator behind it the name is the whole rest.
        const std::string_view name = rest.substr(0, rest.find_first_of(NameEnds));
        rest.remove_prefix(name.size());
        // Kept in a local, as the inner Sum only views its text. Its result is one factor: with
        // "3+4" for $n, "2*$n" is 14.
        const std::string value = named(name);
        return Sum(value, named).Reckon<Number>();
    }
    const size_t digits = std::min(rest.find_first_not_of("0123456789."), rest.size());
    // Whole numbers are read as integers, so that large times in milliseconds stay exact. "1.5h"
    // goes by double: 1.5 * 3,600,000 = 5,400,000.
    const bool isWhole = rest.substr(0, digits).find('.') == rest.npos;
    int64_t whole = 0;
    double fraction = 0;
    const char *begin = rest.data(), *end = begin + digits;
    const auto read = isWhole ? std::from_chars(begin, end, whole) : std::from_chars(begin, end, fraction);
    // "1.2.3" ends up here too, as reading stops at the second point, and so does a whole number
    // too large for int64_t.
    if (digits == 0 || read.ec != std::errc() || read.ptr != end) throw std::invalid_argument("no number");
    rest.remove_prefix(digits);
    const int64_t unit = rest.empty() ? 0 : Milliseconds(rest[0]);
    if (unit > 0) rest.remove_prefix(1);
    const int64_t times = unit > 0 ? unit : 1;
    return isWhole ? static_cast<Number>(whole * times) : static_cast<Number>(fraction * static_cast<double>(times));
}

// The templates' bodies are in this file, so other files can link only with these two types.
template int64_t Sum::Reckon<int64_t>();
template double Sum::Reckon<double>();

}
