#pragma once

#include "toolkit/widgets/RichText.h"

#include <string_view>

namespace ui {

// The character that a text begins with takes `length` bytes; a broken one takes one. Gives the picture that stands in
// its place, or none.
const RichText::Glyph* FindGlyph(const RichText::Glyphs& glyphs, std::string_view text, size_t& length);

}
