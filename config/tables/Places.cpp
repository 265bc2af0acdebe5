/*
 * Reads and writes the short form of a range of places: Read leaves `last` at its open default for
 * a single number, and Text then omits it.
 */
#include "config/tables/Places.h"

#include "config/tables/Lists.h"

namespace config {

Places Places::Read(std::string_view text)
{
    const bool isOne = text.starts_with('#');
    const std::vector<int32_t> places = ReadInts(isOne ? text.substr(1) : text, ',');
    if (places.empty()) return {};
    if (isOne) return {places[0], places[0]};
    return places.size() > 1 ? Places{places[0], places[1]} : Places{places[0]};
}

std::string Places::Text() const
{
    return std::to_string(first) + (IsOpen() || first == last ? "" : "-" + std::to_string(last));
}

}
