/*
 * Shows plain text and finds the size it needs. What is written goes through Show, which fills
 * variables into designed texts and shortens the result into `shown`; Changed then marks the
 * layout as stale and asks for a new size. The layout itself is made late, in LayFor, when
 * somebody measures or draws, and is kept with the width it was made for. Derived classes replace
 * Lay to turn the same `shown` into something richer, while shrinking and placing stay here.
 */
#include "toolkit/widgets/Text.h"

#include "engine/draw/Canvas.h"
#include "engine/text/ReplaceAll.h"
#include "toolkit/design/Package.h"
#include "toolkit/design/Theme.h"
#include "toolkit/design/Values.h"
#include "toolkit/stage/Container.h"

#include <algorithm>
#include <optional>
#include <stdexcept>

namespace ui {

namespace {

// Smaller than this part of its size no text gets to fit in.
constexpr float Smallest = 0.6f;

// Of a line no screen shows more. So a name of a hundred thousand letters costs hardly more than others.
void Shorten(std::string& text, int lines)
{
    constexpr size_t LongestLine = 4000; // bytes
    size_t end = LongestLine * std::max(lines, 0);
    if (lines <= 0 || text.size() <= end) return;
    // Steps back while the first byte to be dropped continues a character, so that none is cut in
    // two. The byte at `end` exists, since the text is longer than that.
    while ((text[end] & 0xC0) == 0x80)
        end--;
    text.resize(end);
}

// No line is narrower than this without parting a word. East Asian lines break between any two characters, others also
// at a soft hyphen.
float WidestWord(std::string text, const engine::TextStyle& style)
{
    std::ranges::replace(text, ' ', '\n');
    ReplaceAll(text, "\u00AD", "-\n");
    std::string words;
    for (const char each : text) {
        // These lead bytes begin the characters from U+3000 to U+9FFF. Each gets a line of its
        // own, and the width of the whole layout is then that of the widest piece.
        const bool isEastAsian = static_cast<uint8_t>(each) >= 0xE3 && static_cast<uint8_t>(each) <= 0xE9;
        if (isEastAsian) words += '\n';
        words += each;
    }
    return engine::TextLayout(words, style).GetSize().x;
}

// "{0} of {1}" says nothing before somebody has filled it.
bool AwaitsNumbers(const std::string& text)
{
    // A brace with a digit behind it. Named variables like "{name=default}" don't count, as they
    // have something to show at once.
    const auto digit = std::ranges::adjacent_find(
        text, [](char open, char next) { return open == '{' && next >= '0' && next <= '9'; });
    return digit != text.end();
}

}

Text::Text() : style(*Theme::FindText("body")) {}

void Text::SetText(const std::string& value)
{
    // The same string still has to be taken if it was designed: its braces were filled then and
    // are plain characters now.
    if (value == text && !isDesigned) return;
    text = value;
    isDesigned = false;
    Show();
}

void Text::SetVariable(const std::string& name, std::string value)
{
    variables[name] = std::move(value);
    // Starts from the designed text again, so whatever SetText or Fill has written since is
    // replaced.
    text = designed;
    isDesigned = true;
    Show();
}

// Only designed texts have variables: what players write may hold any brackets.
void Text::Show()
{
    if (isDesigned && text.find('{') != text.npos)
        shown = FillNames(text, [this](std::string_view name) {
            const auto found = variables.find(name);
            return found == variables.end() ? std::nullopt : std::optional(found->second);
        });
    else
        shown = text;
    Shorten(shown, format.maxLines);
    Changed();
}

void Text::Changed()
{
    // No width is negative, so the next LayFor can't take the old layout for a fitting one.
    laidWidth = -1;
    Resize();
}

void Text::SetColour(Colour value)
{
    if (style.colour == value) return;
    style.colour = value;
    // A colour changes no size, so the text is laid out again but Resize is not called.
    laidWidth = -1;
}

void Text::SetStyle(const engine::TextStyle& value)
{
    style = value;
    Changed();
}

bool Text::Set(std::string_view attribute, const std::string& value)
{
    if (attribute == "text") {
        designed = Package::Translate(value);
        text = AwaitsNumbers(designed) ? "" : designed;
        isDesigned = true;
        return Show(), true;
    }
    if (attribute == "style") {
        const engine::TextStyle* found = Theme::FindText(value);
        if (!found) throw std::invalid_argument("the theme has no text style \"" + value + '"');
        return SetStyle(*found), true;
    }
    if (attribute == "colour") return SetColour(ReadColour(value)), true;
    if (attribute == "font") return style.size = ReadNumber(value), Changed(), true;
    if (attribute == "bold") return style.bold = ReadBool(value), Changed(), true;
    if (attribute == "align")
        return format.align = ReadWord<engine::TextFormat::Align>(value, {"left", "centre", "right"}), Changed(), true;
    if (attribute == "down") return down = static_cast<float>(FindWord(value, {"top", "centre", "bottom"})) / 2, true;
    if (attribute == "lines") {
        format.maxLines = ReadWhole(value);
        format.ellipsis = format.maxLines > 0;
        format.singleLine = format.maxLines == 1;
        // Show and not just Changed, because `shown` may have been shortened for fewer lines and
        // has to be taken from the whole text again.
        return Show(), true;
    }
    if (attribute == "shrink") return shrinks = ReadBool(value), Changed(), true;
    if (attribute == "linegap") return format.lineGap = ReadNumber(value), Changed(), true;
    if (attribute == "outline") return style.outlineWidth = 2, style.outline = ReadColour(value), Changed(), true;
    return Node::Set(attribute, value);
}

Text::Laid Text::Lay(const engine::TextStyle& look, const engine::TextFormat& wanted) const
{
    return {engine::TextLayout(shown, look, wanted)};
}

void Text::LayFor(float width) const
{
    width = std::max(width, 0.f);
    if (laidWidth == width) return;
    // One line that fits stays as it is in any room that is wide enough.
    const bool oneLine = laid.layout.GetLines().size() <= 1 && !laid.layout.WasCut();
    // A wider room still matters to a text that shrinks, as it may have been made smaller and can
    // now grow back. Alignment needs no new layout, since GetTextPlace moves a single line itself.
    if (laidWidth >= 0 && oneLine && laid.layout.GetSize().x <= width && (width > laidWidth ? !shrinks : true)) return;

    engine::TextFormat wanted = format;
    // Zero stands for no limit here, so a real width is kept at 1 or more.
    wanted.width = width < Flow::Unlimited ? std::max(width, 1.f) : 0;
    engine::TextStyle look = style;
    if (shrinks && wanted.width > 0 && wanted.maxLines > 1) {
        // All its lines are taken before it gets smaller.
        const float widest = WidestWord(shown, style);
        // Starts where the widest word fits, with a hundredth to spare. For a word of 125 in a
        // width of 100 that is 0.792; the loop then tries 0.742, 0.692, 0.642 and at last 0.6, and
        // stops earlier once nothing is cut.
        float part = widest > width ? width / widest * 0.99f : 1;
        do {
            look.size = style.size * std::max(part, Smallest);
            laid = Lay(look, wanted);
            part -= 0.05f;
        } while (laid.layout.WasCut() && part + 0.05f > Smallest);
        laidWidth = width;
        return;
    }
    if (shrinks && wanted.width > 0) {
        // A text for one line, or without a limit of lines, is first laid out freely to learn its
        // full width. If that is 200 in a room of 150, the size is taken times 0.7425; if it is
        // 300, the smallest part applies and the layout below deals with what is too long.
        engine::TextFormat free = wanted;
        free.width = 0;
        free.maxLines = 0;
        laid = Lay(style, free);
        laidWidth = width;
        if (laid.layout.GetSize().x <= width) return;
        look.size *= std::max(width / laid.layout.GetSize().x * 0.99f, Smallest);
    }
    laid = Lay(look, wanted);
    laidWidth = width;
}

const Text::Laid& Text::GetLaid() const
{
    // Measure may have laid it out for another width than the node got in the end.
    LayFor(GetSize().x);
    return laid;
}

Vector2 Text::GetTextSize() const
{
    return GetLayout().GetSize();
}

Vector2 Text::Measure(float width)
{
    // An empty text keeps the height of a line, so that its surroundings don't jump when something
    // is written.
    if (shown.empty()) return {0, engine::TextLayout(" ", style).GetSize().y};
    LayFor(width);
    // Rounded up, so that the same text fits into what it asked for.
    return glm::ceil(laid.layout.GetSize());
}

Vector2 Text::GetTextPlace() const
{
    const engine::TextLayout& layout = GetLayout();
    const Vector2 room = GetSize() - layout.GetSize();
    float across = 0;
    // A single line may have been laid out for another width, so its place is reckoned from the
    // node's. Several lines have been aligned by the layout, which got the same format.
    if (layout.GetLines().size() == 1) {
        const float factor = static_cast<float>(format.align) / 2;
        across = (GetSize().x - layout.GetLines()[0].width) * factor - layout.GetLines()[0].left;
    }
    return {across, std::max(room.y, 0.f) * down};
}

void Text::DrawLaid(engine::Canvas& canvas, Vector2 place) const
{
    const Laid& drawn = GetLaid();
    canvas.Text(drawn.layout, place);
    // The number is the index that Lay gave the picture in its own list, so both have to come from
    // the same Laid.
    for (const auto& [number, rect] : drawn.layout.GetPictures())
        drawn.pictures[number].Draw(canvas, rect.Moved(place), {});
}

void Text::Draw(engine::Canvas& canvas)
{
    if (!shown.empty()) DrawLaid(canvas, GetTextPlace());
}

}
