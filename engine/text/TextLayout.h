#pragma once

#include "engine/maths/Colour.h"
#include "engine/maths/Rect.h"

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace engine {

struct TextStyle {
    float size = 24;
    Colour colour;
    bool bold = false, italic = false, underline = false, strike = false;
    float outlineWidth = 0;
    Colour outline{0, 0, 0, 1};
    Vector2 shadowOffset{};
    Colour shadow{0, 0, 0, 0};

    friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

// A stretch of text in one style, or a picture in the line.
struct TextSpan {
    std::string text;
    TextStyle style;
    // The caller's number of a link, or -1.
    int link = -1;
    // The caller's number of a picture that stands here in place of the text, or -1.
    int picture = -1;
    Vector2 pictureSize{};
};

struct TextFormat {
    enum class Align : uint8_t { Left, Centre, Right };

    // Lines break at this width; 0 for none.
    float width = 0;
    Align align = Align::Left;
    float lineGap = 0, letterGap = 0;
    // Line ends count as spaces.
    bool singleLine = false;
    // What does not fit into the width or the number of lines ends in "…"; 0 for any number of lines.
    bool ellipsis = false;
    int maxLines = 0;
};

// Text in its place: measured at once, in every script, in both directions. Positions in the text are byte offsets into
// the joined texts of all spans; a picture counts as one byte. Lines align by the width, or by the longest line when
// there is none.
class TextLayout {
public:
    struct Glyph {
        uint32_t face, index;
        uint32_t style;
        // On the baseline, from the top left of the text.
        Vector2 place;
    };
    struct Line {
        float top, height, baseline;
        float left, width;
        uint32_t begin, end;
    };
    // Where a link, a picture, an underline or a selection is.
    struct Box {
        int number;
        Rect rect;
    };

    TextLayout() = default;
    TextLayout(std::span<const TextSpan> spans, const TextFormat& format);
    TextLayout(std::string_view text, const TextStyle& style, const TextFormat& format = {});

    Vector2 GetSize() const { return size; }
    bool WasCut() const { return cut; }

    const std::vector<Line>& GetLines() const { return lines; }
    const std::vector<Glyph>& GetGlyphs() const { return glyphs; }
    const std::vector<TextStyle>& GetStyles() const { return styles; }
    // A link has a box for every line it runs over.
    const std::vector<Box>& GetLinks() const { return links; }
    const std::vector<Box>& GetPictures() const { return pictures; }
    // Underlines and strokes; the number is that of the style.
    const std::vector<Box>& GetStrokes() const { return strokes; }

    // The number of the link at the point, or -1.
    int LinkAt(Vector2 point) const;

    // For inputs: where the caret stands before this byte, and the nearest border between characters to a point.
    Rect CaretAt(uint32_t offset) const;
    uint32_t OffsetAt(Vector2 point) const;
    std::vector<Rect> BoxesOf(uint32_t begin, uint32_t end) const;

private:
    friend class TextSetter;
    // A stretch of characters that can't be parted by a caret.
    struct Cluster {
        uint32_t begin, end;
        uint32_t line;
        float left, width;
        bool rightToLeft;
    };

    Vector2 size{};
    bool cut = false;
    std::vector<Line> lines;
    std::vector<Glyph> glyphs;
    std::vector<TextStyle> styles;
    std::vector<Box> links, pictures, strokes;
    std::vector<Cluster> clusters;
};

}
