/*
 * Turns spans into a finished TextLayout. The text is first read into one row of characters, each
 * of which remembers its byte offset and its span. Directions come from FriBidi, faces and glyphs
 * from Fonts, and each cluster gets a width. Lines are then filled one after another: the end of a
 * line is found from the widths, its pieces are put into visual order, and glyphs, clusters and
 * boxes are placed from left to right. Alignment comes last, since it needs the widest line.
 */
#include "engine/text/TextLayout.h"

#include "engine/text/Culture.h"
#include "engine/text/Fonts.h"

#include <fribidi.h>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

constexpr char32_t PicturePlace = 0xFFFC, Ellipsis = 0x2026;
// Shows only where a line ends behind it.
constexpr char32_t SoftHyphen = 0xAD;
// Above the baseline, in ems: pictures stand around the middle of capital letters.
constexpr float CapitalMiddle = 0.357f;
// No screen shows more characters in a line. The servers send names of any length.
constexpr size_t MostInLine = 1000;

// Whether text may run from right to left. Most doesn't, and needs no closer look.
bool MayTurn(char32_t character)
{
    // A yes only leads to the closer look in FindDirections. The ranges are wide and take in
    // general punctuation too, such as the ellipsis.
    return (character >= 0x590 && character < 0x900) || (character >= 0x200F && character < 0x2070) ||
           (character >= 0xFB1D && character < 0xFEFF) || (character >= 0x10800 && character < 0x1F000);
}

// They would turn all that follows in the line. What Isolate puts around a name ends with it.
bool TurnsTheRest(char32_t character)
{
    return (character >= 0x202A && character <= 0x202E) || character == 0x2066 || character == 0x2067;
}

bool IsAccent(char32_t character)
{
    return character >= 0x300 && (U_GET_GC_MASK(static_cast<UChar32>(character)) & (U_GC_MN_MASK | U_GC_ME_MASK));
}

// Finds where lines may break. Made only when one has to.
class LineBreaks {
public:
    // ICU wants UTF-16 while the text has a whole character in each place, so positions must be
    // translated back.
    void Set(std::u32string_view text)
    {
        // One more than there are characters, since a break is also reported at the end of the
        // text. It also makes IsSet true for an empty text.
        allowed.assign(text.size() + 1, false);
        std::u16string units;
        // The character that each UTF-16 unit belongs to. One above 0xFFFF takes two units, and
        // both lead to it.
        std::vector<uint32_t> characters;
        for (uint32_t i = 0; i < text.size(); i++) {
            char16_t pair[2];
            int32_t count = 0;
            U16_APPEND_UNSAFE(pair, count, text[i]);
            units.append(pair, count);
            characters.insert(characters.end(), count, i);
        }
        characters.push_back(static_cast<uint32_t>(text.size()));
        UErrorCode error = U_ZERO_ERROR;
        static UBreakIterator* const breaks = ubrk_open(UBRK_LINE, "", nullptr, 0, &error);
        ubrk_setText(breaks, units.data(), static_cast<int32_t>(units.size()), &error);
        // Without breaks, BreakBefore still parts the text between letters.
        if (U_FAILURE(error)) return;
        for (int32_t at = ubrk_first(breaks); at != UBRK_DONE; at = ubrk_next(breaks))
            allowed[characters[at]] = true;
    }
    bool IsSet() const { return !allowed.empty(); }
    bool Before(uint32_t character) const { return allowed[character]; }

private:
    std::vector<bool> allowed;
};

}

// Sets one text: takes it apart into runs of one look and direction, finds their glyphs, and fills line after line.
class TextSetter {
public:
    TextSetter(TextLayout& layout, std::span<const TextSpan> spans, const TextFormat& format)
        : layout(layout), spans(spans), format(format)
    {
    }

    void Set()
    {
        // Each step needs what those before it have left behind: levels part the runs, runs give
        // the glyphs, and glyphs give the widths.
        Read();
        FindDirections();
        MakeRuns();
        FindWidths();
        uint32_t begin = 0;
        // Even an empty text gets one line, which gives it a height and which Align relies on.
        // Each further line begins behind the last, so the loop ends.
        do {
            begin = SetLine(begin);
        } while (begin != Done);
        Align();
    }

private:
    // No further line, or nothing to put behind one.
    static constexpr uint32_t Done = UINT32_MAX;

    // There is one for each entry of the text, at the same index.
    struct Character {
        uint32_t offset;
        uint32_t span;
        // Of the whole cluster, kept at its first character; the others have 0, so that sums over
        // characters come out right.
        float width = 0;
        bool startsCluster = false;
    };
    // Characters of one span, face and direction, which are shaped together. Begin and end are
    // indices into the text, the glyphs a stretch of the shaped list.
    struct Run {
        uint32_t begin, end;
        uint32_t span, face;
        // Odd levels run from right to left.
        FriBidiLevel level;
        uint32_t firstGlyph = 0, lastGlyph = 0;
    };
    // The part of a run that stands in a line.
    struct Piece {
        // Points into the list of runs, which must not grow once lines are being set.
        const Run* run;
        uint32_t begin, end;
    };
    // Where the things of a line begin in the layout's lists.
    struct Starts {
        size_t glyphs, clusters, links, pictures, strokes;
    };

    void Read()
    {
        uint32_t offset = 0;
        for (uint32_t span = 0; span < spans.size(); span++) {
            // One style for each span, so the number of a span is also that of its style.
            layout.styles.push_back(spans[span].style);
            if (spans[span].picture >= 0)
                Add(PicturePlace, offset++, span);
            else
                ReadText(spans[span].text, offset, span);
        }
        // Taken before the ellipsis and the hyphen are added: whatever lies at or behind the end
        // is no part of the caller's text.
        length = offset;
        end = static_cast<uint32_t>(text.size());
        // These stand ready behind the text, for where it is cut and where a word is parted.
        if (format.ellipsis && !spans.empty()) Add(Ellipsis, offset, static_cast<uint32_t>(spans.size() - 1));
        if (text.find(SoftHyphen) == text.npos) return;
        hyphen = static_cast<uint32_t>(text.size());
        Add('-', offset, static_cast<uint32_t>(spans.size() - 1));
    }
    void ReadText(const std::string& bytes, uint32_t& offset, uint32_t span)
    {
        // More on one letter would cover the lines above it.
        constexpr int MostAccents = 5;
        int accents = 0;
        // Holds only where a single line is cut with an ellipsis. It counts the characters of all
        // spans together.
        const size_t most = format.singleLine && format.ellipsis ? MostInLine : SIZE_MAX;
        for (size_t i = 0; i < bytes.size() && text.size() < most;) {
            const size_t begin = i;
            UChar32 character;
            U8_NEXT_OR_FFFD(bytes.data(), i, bytes.size(), character);
            // Characters that are dropped leave no entry, and their bytes fall to the cluster
            // before. In "a\r\nb" the offsets are 0, 2 and 3, so the cluster of "a" reaches from 0
            // to 2.
            const uint32_t place = offset + static_cast<uint32_t>(begin);
            // A pair of these makes one line end, for which the second stands.
            if (character == '\r' && i < bytes.size() && bytes[i] == '\n') continue;
            if (character == '\r') character = '\n';
            if (character == '\t' || (character == '\n' && format.singleLine)) character = ' ';
            accents = IsAccent(static_cast<char32_t>(character)) ? accents + 1 : 0;
            if (accents > MostAccents || TurnsTheRest(static_cast<char32_t>(character))) continue;
            // Other control characters are left out. Broken bytes have become U+FFFD by now and
            // are shown.
            if (character >= ' ' || character == '\n') Add(static_cast<char32_t>(character), place, span);
        }
        // Counts all bytes, even those not read because of the limit, so that the offsets of later
        // spans stay right.
        offset += static_cast<uint32_t>(bytes.size());
    }
    void Add(char32_t character, uint32_t offset, uint32_t span)
    {
        text.push_back(character);
        characters.push_back({offset, span});
    }

    void FindDirections()
    {
        // Level 0 runs from left to right and stays for texts that need no closer look.
        levels.assign(text.size(), 0);
        if (std::none_of(text.begin(), text.end(), MayTurn)) return;
        for (size_t begin = 0; begin < text.size();) {
            // Each paragraph includes its line end: "ab\ncd" is split into 0 to 3 and 3 to 5.
            // Without another line end, the paragraph reaches to the end of the text.
            const size_t end = std::min(text.find(U'\n', begin), text.size() - 1) + 1;
            FindDirections(begin, end);
            begin = end;
        }
    }
    void FindDirections(size_t begin, size_t end)
    {
        const auto count = static_cast<FriBidiStrIndex>(end - begin);
        std::vector<FriBidiCharType> types(count);
        std::vector<FriBidiBracketType> brackets(count);
        const auto* from = reinterpret_cast<const FriBidiChar*>(text.data() + begin);
        fribidi_get_bidi_types(from, count, types.data());
        fribidi_get_bracket_types(from, count, types.data(), brackets.data());
        // Counted as a digit, the sign stays on its side of the number.
        for (FriBidiStrIndex i = 0; i < count; i++)
            if (BelongsToNumber(begin + i, begin, end)) types[i] = FRIBIDI_TYPE_EN;
        // In other languages each paragraph takes the direction of its first letter that has one.
        FriBidiParType direction = IsRightToLeft() ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_ON;
        // Gives 0 on failure; the paragraph then runs from left to right.
        if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &direction,
                                                 levels.data() + begin))
            std::fill_n(levels.begin() + static_cast<ptrdiff_t>(begin), count, FriBidiLevel{0});
        // FriBidi has written back the direction it settled on. One such paragraph is enough to
        // set this for the whole text.
        beginsAtRight |= FRIBIDI_IS_RTL(direction) != 0;
    }

    // In "+5" and "80%": between foreign letters the sign would change sides.
    bool BelongsToNumber(size_t i, size_t begin, size_t end) const
    {
        // Looks no further than the paragraph, so the neighbours of its first and last characters
        // can be asked for.
        const auto isDigit = [&](size_t at) { return at >= begin && at < end && text[at] >= '0' && text[at] <= '9'; };
        if (text[i] == '%') return i > begin && isDigit(i - 1);
        const bool isSign = text[i] == '+' || text[i] == '-' || text[i] == 0x2212;
        // The sign must begin a number: it counts in "(-5" but not in "5-3", where it stands
        // between two digits.
        return isSign && isDigit(i + 1) && (i == begin || text[i - 1] == ' ' || text[i - 1] == '(');
    }

    void MakeRuns()
    {
        // Carried from one character to the next, even across spans, so that FindFace can keep
        // accents with their letter.
        uint32_t face = Fonts::NoFace;
        for (uint32_t i = 0; i < text.size(); i++) {
            const uint32_t span = characters[i].span;
            const bool plain = text[i] != '\n' && text[i] != PicturePlace;
            if (plain) face = Fonts::FindFace(text[i], spans[span].style.bold, face);
            const uint32_t used = plain ? face : Fonts::NoFace;
            // Line ends and pictures each begin a run. So do the ellipsis and the hyphen, because
            // PlaceLine looks them up by where their run begins.
            if (!plain || runs.empty() || i == end || i == hyphen || runs.back().span != span ||
                runs.back().face != used || runs.back().level != levels[i])
                runs.push_back({i, i, span, used, levels[i]});
            runs.back().end = i + 1;
        }
        for (Run& run : runs) {
            run.firstGlyph = static_cast<uint32_t>(shaped.size());
            // The whole text goes along, so the character numbers in the glyphs are indices into
            // it.
            Fonts::Shape(run.face, text, run.begin, run.end, run.level % 2, shaped);
            run.lastGlyph = static_cast<uint32_t>(shaped.size());
        }
    }

    float SizeOf(const Run& run) const { return spans[run.span].style.size; }

    void FindWidths()
    {
        for (const Run& run : runs) {
            // Such runs have no glyphs, so their cluster and width must be set here. A line end
            // takes no room.
            if (run.face == Fonts::NoFace) {
                const bool isPicture = text[run.begin] == PicturePlace;
                characters[run.begin].startsCluster = true;
                characters[run.begin].width = isPicture ? spans[run.span].pictureSize.x + format.letterGap : 0;
            }
            for (uint32_t i = run.firstGlyph; i < run.lastGlyph; i++) {
                Character& character = characters[shaped[i].character];
                // The gap counts once for a cluster, however many glyphs it has. An advance of 0.6
                // em at size 24 with a gap of 1 gives 0.6 * 24 + 1 = 15.4.
                if (!character.startsCluster) character.width = format.letterGap;
                character.startsCluster = true;
                character.width += shaped[i].advance * SizeOf(run);
            }
        }
    }

    // The second is the wide space of East Asian texts.
    bool IsSpace(uint32_t i) const { return text[i] == ' ' || text[i] == 0x3000; }

    // Gives where the next line begins.
    uint32_t SetLine(uint32_t begin)
    {
        const auto number = static_cast<int>(layout.lines.size()) + 1;
        // Lines count from 1 here, so a limit of 0 matches none of them.
        const bool isLast = number == (format.singleLine ? 1 : format.maxLines);
        const uint32_t next = FindEnd(begin, isLast);
        // A line end as the last character asks for one more, empty line: "a\n" gives two, and the
        // caret can stand in the second.
        const bool more = next < end || (next > begin && text[next - 1] == '\n');
        layout.cut = isLast && more;
        if (layout.cut && format.ellipsis)
            PlaceLine(begin, next, MakeRoom(begin, next), true);
        else
            PlaceLine(begin, next, next < end ? WithoutSpaces(begin, next) : next, false);
        return more && !isLast ? next : Done;
    }

    // The first character that no longer belongs to the line.
    uint32_t FindEnd(uint32_t begin, bool isLast)
    {
        const bool endless = format.width <= 0 || (format.singleLine && !format.ellipsis);
        // The width of the last cluster includes a gap that doesn't show, so the limit allows for
        // it. The small rest forgives rounding.
        const float limit = endless ? INFINITY : format.width + format.letterGap + 0.01f;
        float width = 0;
        for (uint32_t i = begin; i < end; i++) {
            // The line end belongs to the line that it ends.
            if (text[i] == '\n') return i + 1;
            width += characters[i].width;
            // Spaces may hang over the edge; a line overflows at the first other character beyond
            // it. Before an ellipsis no word border is looked for, as MakeRoom takes off single
            // characters.
            if (width > limit && !IsSpace(i)) return isLast && format.ellipsis ? i : BreakBefore(begin, i);
        }
        return end;
    }
    uint32_t BreakBefore(uint32_t begin, uint32_t overflow)
    {
        // Covers the whole text once, without the ellipsis and hyphen behind it; later lines use
        // it again.
        if (!breaks.IsSet()) breaks.Set(std::u32string_view(text).substr(0, end));
        // Goes back from the overflow to the last place where a break is allowed. A soft hyphen is
        // passed over if the visible hyphen would not fit.
        for (uint32_t i = overflow; i > begin; i--)
            if (breaks.Before(i) && (text[i - 1] != SoftHyphen || HasRoomForHyphen(begin, i))) return i;
        // One word that is too long breaks between its letters; a line holds at least one.
        uint32_t at = overflow;
        while (at > begin && !characters[at].startsCluster)
            at--;
        if (at > begin) return at;
        // Even the first cluster is too wide, so it is taken whole. The result is always beyond
        // the beginning, without which Set would not end.
        for (at = begin + 1; at < end && !characters[at].startsCluster;)
            at++;
        return at;
    }

    bool HasRoomForHyphen(uint32_t begin, uint32_t next) const
    {
        // Needs the hyphen in place, which Read ensures for texts with a soft hyphen; BreakBefore
        // asks only behind one.
        float width = characters[hyphen].width;
        for (uint32_t i = begin; i < next; i++)
            width += characters[i].width;
        return width <= format.width + format.letterGap + 0.01f;
    }

    // What hangs over the edge when a line breaks.
    uint32_t WithoutSpaces(uint32_t begin, uint32_t next) const
    {
        // The spaces are not shown but stay in the line's range of bytes. Those at the very end of
        // the text are kept, so that the caret moves behind them.
        while (next > begin && IsSpace(next - 1))
            next--;
        return next;
    }
    // Takes characters off until the ellipsis fits behind them.
    uint32_t MakeRoom(uint32_t begin, uint32_t next) const
    {
        // Begins with the ellipsis, which stands at the end of the text.
        float width = characters[end].width;
        for (uint32_t i = begin; i < next; i++)
            width += characters[i].width;
        // Also takes off spaces, line ends and parts of clusters that would stand before the
        // ellipsis. With a width of 50, letters of 12 and an ellipsis of 14, four letters make 62
        // and three make 50, so three stay. If nothing fits, the ellipsis stands alone.
        while (next > begin && ((format.width > 0 && width > format.width) || IsSpace(next - 1) ||
                                text[next - 1] == '\n' || !characters[next].startsCluster))
            width -= characters[--next].width;
        return next;
    }

    void PlaceLine(uint32_t begin, uint32_t next, uint32_t shownEnd, bool withEllipsis)
    {
        TextLayout::Line line{};
        // An empty line behind a last line end has no character of its own and begins at the
        // length of the text.
        line.begin = begin < end ? characters[begin].offset : length;
        line.end = next < end ? characters[next].offset : length;
        line.top = layout.lines.empty() ? 0 : layout.lines.back().top + layout.lines.back().height + format.lineGap;
        pieces.clear();
        // Runs lie in the order of the text, so the first one that reaches into the line can be
        // found by halving.
        auto run = std::ranges::partition_point(runs, [&](const Run& each) { return each.end <= begin; });
        for (; run != runs.end() && run->begin < shownEnd; ++run)
            pieces.push_back({&*run, std::max(run->begin, begin), std::min(run->end, shownEnd)});
        // A hyphen appears only if the line breaks right behind a soft hyphen.
        const uint32_t behind = withEllipsis ? end : next < end && text[next - 1] == SoftHyphen ? hyphen : Done;
        if (behind != Done) pieces.push_back({&*std::ranges::find(runs, behind, &Run::begin), behind, behind + 1});
        // Must come before placing, which needs the baseline and the height for glyphs and boxes.
        MeasureHeight(line, begin);
        Reorder();
        // Noted before anything of this line is added, so that Align can move the line on its own.
        starts.push_back({layout.glyphs.size(), layout.clusters.size(), layout.links.size(), layout.pictures.size(),
                          layout.strokes.size()});
        float pen = 0;
        for (const Piece& piece : pieces)
            PlacePiece(piece, line, pen);
        // The gap behind the last cluster doesn't show.
        line.width = std::max(0.f, pen - format.letterGap);
        // Added after its pieces, because AddCluster takes the number of lines so far as the
        // number of this line.
        layout.lines.push_back(line);
    }

    void MeasureHeight(TextLayout::Line& line, uint32_t begin) const
    {
        float above = 0, below = 0;
        auto include = [&](float size) {
            above = std::max(above, size * Fonts::Ascent);
            below = std::max(below, size * Fonts::Descent);
        };
        for (const Piece& piece : pieces) {
            const TextSpan& span = spans[piece.run->span];
            include(span.style.size);
            // The ellipsis may belong to a picture's span, so the character is asked as well.
            if (span.picture < 0 || text[piece.begin] != PicturePlace) continue;
            const float middle = CapitalMiddle * span.style.size;
            // A picture 40 high at size 24 has its middle 8.568 above the baseline. It reaches
            // 28.568 above and 11.432 below, where text alone takes 25.68 and 6.96.
            above = std::max(above, middle + span.pictureSize.y / 2);
            below = std::max(below, span.pictureSize.y / 2 - middle);
        }
        // An empty line takes its height from the character before it, or from the first span.
        if (pieces.empty() && !spans.empty()) include(spans[begin > 0 ? characters[begin - 1].span : 0].style.size);
        line.baseline = line.top + above;
        line.height = above + below;
    }

    // Turns round whatever runs from right to left, the innermost first.
    void Reorder()
    {
        FriBidiLevel highest = 0;
        for (const Piece& piece : pieces)
            highest = std::max(highest, piece.run->level);
        // Only whole pieces change places, as the glyphs within each already run from left to
        // right. Pieces a, b and c with levels 1, 2 and 1 end up as c, b, a.
        for (FriBidiLevel level = highest; level > 0; level--)
            for (size_t i = 0; i < pieces.size(); i++) {
                size_t j = i;
                while (j < pieces.size() && pieces[j].run->level >= level)
                    j++;
                std::reverse(pieces.begin() + i, pieces.begin() + j);
                // The piece at j lies below this level, so the loop may step over it.
                i = j;
            }
    }

    void PlacePiece(const Piece& piece, const TextLayout::Line& line, float& pen)
    {
        const Run& run = *piece.run;
        const TextSpan& span = spans[run.span];
        const float left = pen;
        if (run.face == Fonts::NoFace)
            PlaceSingle(piece, line, pen);
        else
            PlaceGlyphs(piece, line, pen);
        const float width = pen - left, size = span.style.size;
        const auto number = static_cast<int>(run.span);
        // Line ends take no room and get no underline or link box.
        if (width <= 0) return;
        // At size 24 a stroke is 1.5 thick; below 16 it stays at 1.
        const float thick = std::max(1.f, size / 16);
        if (span.style.underline) AddBox(layout.strokes, number, {left, line.baseline + size * 0.1f, width, thick});
        if (span.style.strike) AddBox(layout.strokes, number, {left, line.baseline - size * 0.3f, width, thick});
        if (span.link >= 0) AddBox(layout.links, span.link, {left, line.top, width, line.height});
    }
    // Boxes side by side become one.
    static void AddBox(std::vector<TextLayout::Box>& boxes, int number, const Rect& rect)
    {
        if (!boxes.empty()) {
            Rect& last = boxes.back().rect;
            // The same top means the same line, so a link that runs on into the next line gets a
            // new box there.
            if (boxes.back().number == number && last.y == rect.y && std::abs(last.Right() - rect.x) < 0.01f) {
                last.width += rect.width;
                return;
            }
        }
        boxes.push_back({number, rect});
    }

    // A line's end or a picture.
    void PlaceSingle(const Piece& piece, const TextLayout::Line& line, float& pen)
    {
        const TextSpan& span = spans[piece.run->span];
        // Line ends come here too and add a cluster, but no picture.
        if (span.picture >= 0) {
            const float middle = line.baseline - CapitalMiddle * span.style.size;
            layout.pictures.push_back(
                {span.picture, {pen, middle - span.pictureSize.y / 2, span.pictureSize.x, span.pictureSize.y}});
        }
        AddCluster(piece.begin, piece.end, pen, characters[piece.begin].width, false);
        pen += characters[piece.begin].width;
    }

    void PlaceGlyphs(const Piece& piece, const TextLayout::Line& line, float& pen)
    {
        const Run& run = *piece.run;
        const float size = SizeOf(run);
        const bool turned = run.level % 2;
        uint32_t cluster = Done;
        for (const Fonts::Glyph& glyph : GlyphsOf(piece)) {
            // Glyphs of one cluster stand side by side, so a new character number means a new
            // cluster, and the gap goes between the two. The pen thus moves by the same widths
            // that FindWidths has summed.
            if (glyph.character != cluster) {
                if (cluster != Done) pen += format.letterGap;
                cluster = glyph.character;
                AddCluster(cluster, ClusterEnd(cluster, piece.end), pen, characters[cluster].width, turned);
            }
            layout.glyphs.push_back({run.face, glyph.index, run.span,
                                     Vector2(pen, line.baseline) + Vector2(glyph.offset.x, -glyph.offset.y) * size});
            pen += glyph.advance * size;
        }
        if (cluster != Done) pen += format.letterGap;
    }
    // They stand in the order of the text, or against it.
    std::span<const Fonts::Glyph> GlyphsOf(const Piece& piece) const
    {
        // A run may be split over several lines, and its glyphs are sorted by character, so both
        // borders can be found by halving. With characters 5, 4, 3, 2 running from right to left,
        // a piece from 2 to 4 gets the glyphs of 3 and 2.
        const std::span all(shaped.begin() + piece.run->firstGlyph, shaped.begin() + piece.run->lastGlyph);
        const bool turned = piece.run->level % 2;
        const auto first = std::ranges::partition_point(all, [&](const Fonts::Glyph& glyph) {
            return turned ? glyph.character >= piece.end : glyph.character < piece.begin;
        });
        const auto last = std::partition_point(first, all.end(), [&](const Fonts::Glyph& glyph) {
            return turned ? glyph.character >= piece.begin : glyph.character < piece.end;
        });
        return {first, last};
    }
    uint32_t ClusterEnd(uint32_t i, uint32_t limit) const
    {
        do
            i++;
        while (i < limit && !characters[i].startsCluster);
        return i;
    }
    void AddCluster(uint32_t begin, uint32_t next, float left, float width, bool turned)
    {
        // The ellipsis and the added hyphen are no part of the text, so no caret can stand at
        // them.
        if (begin >= end) return;
        layout.clusters.push_back({characters[begin].offset, next < end ? characters[next].offset : length,
                                   static_cast<uint32_t>(layout.lines.size()), left, width, turned});
    }

    void Align()
    {
        float widest = 0;
        for (const TextLayout::Line& line : layout.lines)
            widest = std::max(widest, line.width);
        // The widest line counts, not the width of the format.
        layout.size = {widest, layout.lines.back().top + layout.lines.back().height};
        const bool isLeft = format.align == TextFormat::Align::Left;
        // Everything has been placed from 0, so lines that begin at the left are done.
        if (isLeft && (!beginsAtRight || layout.lines.size() == 1)) return;
        // Lines that begin at the right begin below each other, but the text stays where its design has it.
        const float room = format.width > 0 && !isLeft ? format.width : widest;
        // With a width of 200, a line of 150 moves by 25 when centred and by 50 when it ends at
        // the right.
        const float share = format.align == TextFormat::Align::Centre ? 0.5f : 1.f;
        // One more entry marks the end of the last line's things, so that each line finds its end
        // in the next entry.
        starts.push_back({layout.glyphs.size(), layout.clusters.size(), layout.links.size(), layout.pictures.size(),
                          layout.strokes.size()});
        for (size_t i = 0; i < layout.lines.size(); i++)
            Shift(layout.lines[i], (room - layout.lines[i].width) * share, starts[i], starts[i + 1]);
    }
    // Things were added line by line, so those of one line lie together between two entries.
    void Shift(TextLayout::Line& line, float by, const Starts& from, const Starts& to)
    {
        line.left = by;
        for (size_t i = from.glyphs; i < to.glyphs; i++)
            layout.glyphs[i].place.x += by;
        for (size_t i = from.clusters; i < to.clusters; i++)
            layout.clusters[i].left += by;
        for (size_t i = from.links; i < to.links; i++)
            layout.links[i].rect.x += by;
        for (size_t i = from.pictures; i < to.pictures; i++)
            layout.pictures[i].rect.x += by;
        for (size_t i = from.strokes; i < to.strokes; i++)
            layout.strokes[i].rect.x += by;
    }

    TextLayout& layout;
    std::span<const TextSpan> spans;
    // Only referred to, like the layout and the spans: the setter must not outlive the call that
    // made it.
    const TextFormat& format;

    std::u32string text;
    std::vector<Character> characters;
    std::vector<FriBidiLevel> levels;
    bool beginsAtRight = false;
    std::vector<Run> runs;
    // Glyphs of all runs, one run after another, in ems.
    std::vector<Fonts::Glyph> shaped;
    // Of the line being placed; used again for the next.
    std::vector<Piece> pieces;
    std::vector<Starts> starts;
    LineBreaks breaks;
    // Of the text itself: in characters without the ellipsis, and in bytes.
    uint32_t end = 0, length = 0;
    // Where the hyphen stands ready.
    uint32_t hyphen = Done;
};

TextLayout::TextLayout(std::span<const TextSpan> spans, const TextFormat& format)
{
    TextSetter(*this, spans, format).Set();
}

}
