#pragma once

#include "engine/text/Fonts.h"

#include <cstdint>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

// All glyphs and icons that are on the screen, side by side in one texture.
class Atlas {
public:
    static constexpr int Size = 2048;

    // Where a mask lies in the texture, in pixels, and where it goes from the pen.
    struct Place {
        int16_t x = 0, y = 0, width = 0, height = 0;
        int16_t left = 0, top = 0;
    };

    Atlas() : bytes(size_t{Size} * Size) {}
    ~Atlas();

    // Null when the texture is full. Then it is emptied, and what was drawn from it has to be on its way before.
    const Place* Glyph(uint32_t face, uint32_t glyph, const Fonts::Look& look);
    const Place* Icon(std::string_view path, float size);
    void Empty();

    uint32_t Upload();

private:
    struct Key {
        uint32_t face, glyph, look;
        friend bool operator==(const Key&, const Key&) = default;
    };
    struct Hash {
        size_t operator()(const Key& key) const
        {
            return (uint64_t{key.face} << 48 ^ uint64_t{key.glyph} << 32 ^ key.look) * 0x9E3779B97F4A7C15u >> 16;
        }
    };

    bool Add(const Fonts::Mask& mask, Place& place);

    std::unordered_map<Key, Place, Hash> glyphs;
    // By the hash of path and size.
    std::unordered_map<size_t, Place> icons;
    std::vector<uint8_t> bytes;
    uint32_t texture = 0;
    // The row that is being filled, and the rows that have changed.
    int x = 0, y = 0, rowHeight = 0;
    int changedFrom = Size, changedTo = 0;
};

}
