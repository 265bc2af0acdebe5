/*
 * Small helpers that call a callback if it is set, or search a range with a predicate and hand
 * back copies.
 */
#pragma once

#include <algorithm>
#include <iterator>
#include <ranges>
#include <vector>

namespace Extensions {

// Calls a callback that may not be set.
template <class Action, class... Arguments>
void Execute(const Action& action, const Arguments&... arguments)
{
    if (action) action(arguments...);
}

template <std::ranges::range Range, class Match>
bool Exists(const Range& t, Match match)
{
    // An empty range gives false.
    return std::ranges::any_of(t, match);
}

// The first that fits, or the type's empty value.
template <std::ranges::range Range, class Match>
std::ranges::range_value_t<Range> Find(const Range& t, Match match)
{
    const auto found = std::ranges::find_if(t, match);
    // A miss looks like a found element that equals the empty value: searching {0, 3} for 0 gives
    // 0, and so does searching it for 7.
    return found == std::ranges::end(t) ? std::ranges::range_value_t<Range>() : *found;
}

// The copies keep the order of the range; when nothing fits, the vector is empty.
template <std::ranges::range Range, class Match>
std::vector<std::ranges::range_value_t<Range>> FindAll(const Range& t, Match match)
{
    std::vector<std::ranges::range_value_t<Range>> all;
    std::ranges::copy_if(t, std::back_inserter(all), match);
    return all;
}

}
