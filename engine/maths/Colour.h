/*
 * Holds a colour as four floats, opaque white by default, and builds it from bytes by dividing by
 * 255, so 51 becomes 0.2.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace engine {

struct Colour {
    float r = 1, g = 1, b = 1, a = 1;

    // "#RRGGBB" or "#RRGGBBAA", with or without the sign.
    static std::optional<Colour> FromText(std::string_view text);
    static Colour FromBytes(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255)
    {
        return {r / 255.f, g / 255.f, b / 255.f, a / 255.f};
    }
    friend bool operator==(const Colour&, const Colour&) = default;
};

}
