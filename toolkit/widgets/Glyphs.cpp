/*
 * Decodes the UTF-8 character at the start of a text and looks it up among the glyphs.
 */
#include "toolkit/widgets/Glyphs.h"

namespace ui {

const RichText::Glyph* FindGlyph(const RichText::Glyphs& glyphs, std::string_view text, size_t& length)
{
    // The first byte is read without a check, so the text must not be empty.
    const auto first = static_cast<uint8_t>(text[0]);
    length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : first >> 3 == 30 ? 4 : 1;
    if (length > text.size()) length = 1;
    // For the bytes C3 A9 the length is 2, the first byte gives 3, and 3 << 6 | 0x29 makes E9.
    char32_t character = length == 1 ? first : first & (0x7f >> length);
    for (size_t i = 1; i < length; i++)
        character = character << 6 | (static_cast<uint8_t>(text[i]) & 0x3f);
    const auto glyph = glyphs.find(character);
    return glyph == glyphs.end() ? nullptr : &glyph->second;
}

}
