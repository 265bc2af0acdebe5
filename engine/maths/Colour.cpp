/*
 * Reads a hexadecimal colour of six or eight digits and yields nothing for any other text.
 */
#include "engine/maths/Colour.h"

#include <charconv>

namespace engine {

std::optional<Colour> Colour::FromText(std::string_view text)
{
    if (text.starts_with('#')) text.remove_prefix(1);
    if (text.size() != 6 && text.size() != 8) return {};
    uint32_t value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
    if (error != std::errc() || end != text.data() + text.size()) return {};
    // Six digits get a full alpha: FF8000 becomes FF8000FF.
    if (text.size() == 6) value = value << 8 | 255;
    return FromBytes(uint8_t(value >> 24), uint8_t(value >> 16), uint8_t(value >> 8), uint8_t(value));
}

}
