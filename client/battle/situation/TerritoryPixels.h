#pragma once

#include <cstdint>
#include <span>

// The pixels of a territory on the situation map, which is 1024 pixels wide and high. Rows count from the bottom.
namespace TerritoryPixels {

enum Kind : uint32_t { Inside, Border, Outline };

struct Pixel {
    explicit Pixel(int32_t packed)
        : x(packed & 0x3FFF), y(packed >> 14 & 0x3FFF), kind(static_cast<uint32_t>(packed) >> 28)
    {
    }
    int32_t x, y;
    uint32_t kind;
};

// Empty for a territory that the map doesn't have.
std::span<const int32_t> Of(int32_t territory);

}
