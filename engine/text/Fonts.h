#pragma once

#include "engine/maths/Vector.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The fonts of the device: one family that has a face for every script. For layouts and canvases.
class Fonts {
public:
    // Chinese, Japanese and Korean draw some characters differently: "ja", "ko", "zh-Hant"; all else draws the
    // simplified Chinese shape.
    static void SetLanguage(std::string_view language);

    // Of one em, above and below the baseline: the same for all scripts, so that lines keep their height in any
    // language.
    static constexpr float Ascent = 1.07f, Descent = 0.29f;

    // A face that has the character. An accent stays with the face of the letter before.
    static uint32_t FindFace(char32_t character, bool bold, uint32_t previous);
    static constexpr uint32_t NoFace = UINT32_MAX;

    // Sizes are fractions of an em. The character is an index into the text.
    struct Glyph {
        uint32_t index, character;
        float advance;
        Vector2 offset;
    };
    // Adds the glyphs of a stretch in one face and one direction, from left to right.
    static void Shape(uint32_t face, std::u32string_view text, uint32_t begin, uint32_t end, bool rightToLeft,
                      std::vector<Glyph>& glyphs);

    // How much of each pixel is covered. Left and top lead from the pen to the first pixel, top upwards.
    struct Mask {
        int width = 0, height = 0, left = 0, top = 0;
        std::vector<uint8_t> bytes;
    };
    struct Look {
        float size;
        float shift = 0;   // of the pen, to the right, below one pixel
        float outline = 0; // makes it bolder by so much on each side
        bool italic = false;
    };
    static Mask Draw(uint32_t face, uint32_t glyph, const Look& look);
    // A path within 24 by 24 units, as Canvas::Icon takes it, drawn so many pixels wide and high.
    static Mask DrawPath(std::string_view path, float size);
};

}
