/*
 * Lets the player write and edit a text, with caret, selection, clipboard and an input method's
 * unfinished characters. Keys arrive in Typed and go to Press, Compose or Type; what changes the
 * text ends in Replace, which keeps the length limit and raises onChange. Caret and anchor are
 * byte offsets into the real text, and what lies between them is selected. The layout holds
 * something else, with points for a password or pictures for characters, so offsets must pass
 * ToVisible on the way to it and FromVisible on the way back.
 */
#include "toolkit/widgets/TextInput.h"

#include "engine/Clock.h"
#include "engine/draw/Canvas.h"
#include "engine/text/Borders.h"
#include "toolkit/design/Package.h"
#include "toolkit/design/Theme.h"
#include "toolkit/design/Values.h"
#include "toolkit/stage/Stage.h"
#include "toolkit/widgets/Glyphs.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace ui {

namespace {

using engine::Border;
using engine::Key;

constexpr Vector2 Padding{24, 14};
constexpr std::string_view Point = "•";

bool BeginsCharacter(char each)
{
    // Bytes of the form 10xxxxxx continue a UTF-8 character, all others begin one.
    return (static_cast<uint8_t>(each) & 0xc0) != 0x80;
}

int CountUnits(std::string_view text)
{
    int units = 0;
    for (char each : text)
        units += BeginsCharacter(each) + (static_cast<uint8_t>(each) >= 0xf0);
    return units;
}

}

void TextInput::SetText(const std::string& value)
{
    Text::SetText(value);
    // Replace calls Text::SetText instead of this, because it has already put the caret where the
    // typing ended.
    caret = anchor = value.size();
}

void TextInput::SetPrompt(std::string value)
{
    prompt = std::move(value);
    Changed();
}

void TextInput::SetGlyphs(std::shared_ptr<const RichText::Glyphs> value)
{
    glyphs = std::move(value);
    Changed();
}

void TextInput::SetKind(Kind value)
{
    kind = value;
    Changed();
}

bool TextInput::IsFocused() const
{
    return Stage::GetFocus().Address() == this;
}

bool TextInput::Set(std::string_view attribute, const std::string& value)
{
    if (attribute == "prompt") return SetPrompt(Package::Translate(value)), true;
    if (attribute == "max") return SetMaxLength(ReadWhole(value)), true;
    if (attribute == "kind") return SetKind(ReadWord<Kind>(value, {"text", "number", "password"})), true;
    if (attribute == "manylines") return manyLines = ReadBool(value), Changed(), true;
    if (attribute == "proposes") return SetProposes(ReadBool(value)), true;
    // Goes through SetText and not through Text::Set, so the text is not a designed one and braces
    // in it stay as they are.
    if (attribute == "text") return SetText(Package::Translate(value)), true;
    return Text::Set(attribute, value);
}

void TextInput::Type(std::string_view typed)
{
    composing.clear();
    std::string taken;
    // In one line of text, "a\r\nb" becomes "a b": the control characters are dropped, and however
    // many line ends come in a row, they leave one space. None is put before the first character
    // taken.
    bool isNextLine = false; // of a text that is pasted into one
    for (char each : typed) {
        const bool control = static_cast<uint8_t>(each) < 0x20 && !(manyLines && each == '\n');
        // A minus counts only as the first character taken, and only if it lands at the very
        // beginning.
        const bool digit =
            (each >= '0' && each <= '9') || (each == '-' && std::min(caret, anchor) == 0 && taken.empty());
        isNextLine |= control && each == '\n';
        if (control || (kind == Kind::Number && !digit)) continue;
        if (std::exchange(isNextLine, false) && kind == Kind::Text && !taken.empty()) taken += ' ';
        taken += each;
    }
    if (!taken.empty()) Replace(taken);
}

void TextInput::Compose(std::string_view typed)
{
    // Unfinished characters are not part of the text: Visible puts them in at the caret, and no
    // onChange is raised for them.
    composing = typed;
    Changed();
}

void TextInput::Replace(std::string_view typed)
{
    std::string text = GetText();
    const size_t begin = std::min(caret, anchor), end = std::max(caret, anchor);
    // The selection goes first, so its length is free again for what replaces it.
    text.erase(begin, end - begin);
    if (maxLength > 0) {
        const int room = std::max(maxLength - CountUnits(text), 0);
        // No unit takes more than three bytes: of a whole book in the clipboard only the beginning is looked at.
        typed = typed.substr(0, 3 * (static_cast<size_t>(room) + 1));
        while (!typed.empty() && CountUnits(typed) > room)
            typed =
                typed.substr(0, engine::PreviousBorder(typed, static_cast<uint32_t>(typed.size()), Border::Character));
    }
    text.insert(begin, typed);
    caret = anchor = begin + typed.size();
    // The caret has moved even if the text is the same, but then there is nothing to tell.
    // Otherwise listeners find both text and caret already new.
    if (text == GetText()) return;
    Text::SetText(text);
    Event event(this);
    onChange.Raise(event);
}

void TextInput::Erase(size_t other)
{
    // Without a selection, the stretch from the caret to `other` becomes one. At either end of the
    // text both are the same, and nothing happens.
    if (caret == anchor) anchor = other;
    if (caret != anchor) Replace({});
}

void TextInput::MoveTo(size_t offset, bool select)
{
    caret = offset;
    // With shift the anchor stays, and the selection reaches from there to the new place.
    if (!select) anchor = offset;
}

size_t TextInput::FindByLine(Key key) const
{
    const std::string text = GetText();
    const engine::TextLayout& laid = GetLayout();
    const std::vector<engine::TextLayout::Line>& lines = laid.GetLines();
    const Rect mark = laid.CaretAt(ToVisible(caret));
    const auto line = std::ranges::find_if(lines, [&](const auto& each) { return each.top >= mark.y; });
    const bool isFirst = line == lines.begin(), isLast = line == lines.end() || line + 1 == lines.end();
    // An empty text has its prompt laid out, whose offsets mean nothing in the text, so this
    // answers before any line is used. Up from the first line goes to the very beginning, Down
    // from the last to the very end.
    if (text.empty() || (isFirst && key == Key::Up)) return 0;
    if (isLast && (key == Key::Down || key == Key::End)) return text.size();
    switch (key) {
    case Key::Home:
        return FromVisible(line->begin);
    case Key::End: // before what parts it from the next
        return engine::PreviousBorder(text, static_cast<uint32_t>(FromVisible((line + 1)->begin)), Border::Character);
    case Key::Up:
        // Takes the place in the neighbouring line that lies under the caret's present x.
        return FromVisible(laid.OffsetAt({mark.x, (line - 1)->top}));
    default:
        return FromVisible(laid.OffsetAt({mark.x, (line + 1)->top}));
    }
}

void TextInput::Press(Key key, bool shift)
{
    const std::string text = GetText();
    const auto at = static_cast<uint32_t>(caret);
    engine::Window* window = engine::Window::Current();
    const std::string selected =
        text.substr(std::min(caret, anchor), std::max(caret, anchor) - std::min(caret, anchor));
    switch (key) {
    case Key::Left:
        return MoveTo(engine::PreviousBorder(text, at, Border::Character), shift);
    case Key::Right:
        return MoveTo(engine::NextBorder(text, at, Border::Character), shift);
    case Key::Home:
    case Key::End:
    case Key::Up:
    case Key::Down:
        return MoveTo(FindByLine(key), shift);
    case Key::Backspace:
        return Erase(engine::PreviousBorder(text, at, Border::Character));
    case Key::Delete:
        return Erase(engine::NextBorder(text, at, Border::Character));
    case Key::SelectAll:
        return anchor = 0, caret = text.size(), void();
    case Key::Paste:
        return window ? Type(window->GetClipboard()) : void();
    case Key::Cut:
    case Key::Copy:
        // A password is not put on the clipboard, though Cut still removes it.
        if (window && kind != Kind::Password && !selected.empty()) window->SetClipboard(selected);
        if (key == Key::Cut && !selected.empty()) Replace({});
        return;
    case Key::Enter:
        if (manyLines) return Type("\n");
        if (Event event(this); true) onSubmit.Raise(event);
        return;
    case Key::Back:
        return Stage::SetFocus({});
    default:
        return;
    }
}

void TextInput::Focused(bool isNow)
{
    Event event(this);
    // A proposed text is selected whole before the listeners hear of the focus, so the first
    // typing replaces it.
    if (isNow && IsProposal()) Press(Key::SelectAll, false);
    if (isNow) return onFocus.Raise(event);
    // Unfinished characters are lost with the focus, and the selection shrinks to the caret. The
    // layout may have contained them, hence Changed.
    composing.clear();
    anchor = caret;
    Changed();
    onBlur.Raise(event);
}

void TextInput::Typed(const engine::InputEvent& event)
{
    using enum engine::InputEvent::Kind;
    if (event.kind == KeyDown)
        Press(event.key, event.shift);
    else if (event.kind == Composing)
        Compose(event.text);
    else
        Type(event.text);
}

void TextInput::OnDisable()
{
    if (IsFocused()) Stage::SetFocus({});
}

std::string TextInput::Visible() const
{
    std::string text = GetText();
    // Put in before the points are made, so in a password the unfinished characters are hidden
    // too.
    text.insert(std::min(caret, text.size()), composing);
    if (kind != Kind::Password) return text;
    std::string points;
    for (char each : text)
        if (BeginsCharacter(each)) points += Point;
    return points;
}

uint32_t TextInput::ToVisible(size_t offset) const
{
    const std::string text = GetText();
    if (kind != Kind::Password) {
        size_t length = 0, saved = 0;
        // A picture takes one place in the layout, however many bytes its character has. With a
        // picture for 4 bytes between "a" and "b", offset 5 becomes 5 - 3 = 2. The loop steps by
        // the length that FindGlyph leaves, whether it finds one or not.
        for (size_t at = 0; glyphs && at < offset; at += length)
            if (FindGlyph(*glyphs, std::string_view(text).substr(at), length)) saved += length - 1;
        return static_cast<uint32_t>(offset - saved);
    }
    // Each character before the offset is one point of 3 bytes, so offset 3 in "aé" becomes 6.
    return static_cast<uint32_t>(std::count_if(text.begin(), text.begin() + offset, BeginsCharacter) * Point.size());
}

size_t TextInput::FromVisible(uint32_t offset) const
{
    const std::string text = GetText();
    if (kind != Kind::Password) {
        size_t length = 0, at = 0;
        // The same walk as in ToVisible, but counting places seen until the wanted one is reached;
        // it ends on the border of a character.
        for (uint32_t seen = 0; glyphs && at < text.size() && seen < offset; at += length)
            seen += FindGlyph(*glyphs, std::string_view(text).substr(at), length) ? 1 : static_cast<uint32_t>(length);
        return glyphs ? at : std::min<size_t>(offset, text.size());
    }
    size_t characters = offset / Point.size(), at = 0;
    // Offset 6 is two points, so two characters are passed. The walk goes on over their continuing
    // bytes and stops where the next one begins.
    for (; at < text.size() && (characters > 0 || !BeginsCharacter(text[at])); at++)
        characters -= BeginsCharacter(text[at]);
    return at;
}

Text::Laid TextInput::LayWithPictures(std::string_view text, const engine::TextStyle& style,
                                      const engine::TextFormat& format) const
{
    // Begins with an empty span, and each picture is followed by another, so there is one at the
    // back to take the text that comes next. Those that stay empty are removed at the end.
    std::vector<engine::TextSpan> spans{{"", style}};
    std::vector<Picture> pictures;
    for (size_t length = 0; !text.empty(); text.remove_prefix(length)) {
        const RichText::Glyph* glyph = FindGlyph(*glyphs, text, length);
        if (!glyph) {
            spans.back().text += text.substr(0, length);
            continue;
        }
        engine::TextSpan picture{"", style};
        picture.picture = static_cast<int>(pictures.size());
        picture.pictureSize = glyph->size;
        pictures.emplace_back(glyph->address);
        spans.push_back(picture);
        spans.push_back({"", style});
    }
    std::erase_if(spans, [](const engine::TextSpan& span) { return span.text.empty() && span.picture < 0; });
    return {engine::TextLayout(spans, format), std::move(pictures), {}};
}

Text::Laid TextInput::Lay(const engine::TextStyle& style, const engine::TextFormat& format) const
{
    engine::TextFormat wanted = format;
    if (!manyLines) {
        wanted.singleLine = true;
        // No limit of width: a single line does not break but is scrolled sideways by
        // GetWrittenPlace.
        wanted.width = 0;
    } else if (wanted.width > 0) {
        // Not below 1, as zero would mean no limit.
        wanted.width = std::max(wanted.width - 2 * Padding.x, 1.f);
    }
    const std::string text = Visible();
    if (!text.empty() && glyphs && kind != Kind::Password) return LayWithPictures(text, style, wanted);
    if (!text.empty()) return {engine::TextLayout(text, style, wanted)};
    engine::TextStyle faint = style;
    faint.colour = *Theme::FindColour("faint");
    // Without a prompt a space is laid out, so that there is still a line to place the caret in.
    return {engine::TextLayout(prompt.empty() ? " " : prompt, faint, wanted)};
}

Vector2 TextInput::Measure(float width)
{
    const Vector2 text = Text::Measure(width) + 2.f * Padding;
    return {std::min(width, 420.f), std::max(text.y, 88.f)};
}

Vector2 TextInput::GetWrittenPlace()
{
    const Vector2 room = GetSize() - 2.f * Padding;
    const engine::TextLayout& laid = GetLayout();
    const Rect mark = laid.CaretAt(ToVisible(std::min(caret, GetText().size())));
    // Where there is no room for a whole line, its beginning is seen.
    scrolled = glm::min(glm::max(scrolled, Vector2(mark.x + 4, mark.Bottom()) - room),
                        glm::max(Vector2(mark.x, mark.y), Vector2(0)));
    // After something is erased, no more is scrolled away than the text still needs.
    scrolled = glm::clamp(scrolled, Vector2(0), glm::max(laid.GetSize() - room + Vector2(4, 0), Vector2(0)));
    const float middle = manyLines ? 0 : std::max((room.y - laid.GetSize().y) / 2, 0.f);
    const float spare = manyLines ? 0 : std::max(room.x - laid.GetSize().x, 0.f);
    // GetTextPlace aligns in the whole node, so the padding is taken off and the rest kept within
    // the room. For a text of 100 in a node of 400, the centre gives 150 - 24 = 126, and the right
    // gives 276, held at 252.
    const float across = std::clamp(GetTextPlace().x - Padding.x, 0.f, spare);
    return Padding + Vector2(across, middle) - scrolled;
}

void TextInput::TouchBegan(Event& event)
{
    // All is still selected where the input was offered and nobody has typed yet.
    const bool isFirstTap = !IsFocused() || (Stage::IsOffered() && caret != anchor);
    hasSelectedAll = isFirstTap && IsProposal();
    Stage::SetFocus(this);
    // After a first tap on a proposal the caret is left alone, or the selection of the whole text
    // would be lost. TouchMoved keeps to this for the same touch.
    if (!hasSelectedAll) MoveTo(FromVisible(GetLayout().OffsetAt(FromStage(event.place) - GetWrittenPlace())), false);
}

void TextInput::TouchMoved(Event& event)
{
    if (IsFocused() && !hasSelectedAll)
        MoveTo(FromVisible(GetLayout().OffsetAt(FromStage(event.place) - GetWrittenPlace())), true);
}

void TextInput::Draw(engine::Canvas& canvas)
{
    const Vector2 size = GetSize();
    const bool focused = IsFocused();
    Theme::FindSkin(focused ? "input focus" : "input")->Draw(canvas, {0, 0, size.x, size.y});

    canvas.Push();
    canvas.Clip(Rect{0, 0, size.x, size.y}.Inset(6));
    // Taken once, as it also moves `scrolled`: selection, text and caret share this one place.
    const Vector2 place = GetWrittenPlace();
    const engine::TextLayout& laid = GetLayout();
    const uint32_t begin = ToVisible(std::min(caret, anchor)), end = ToVisible(std::max(caret, anchor));
    if (begin != end && !GetText().empty())
        for (const Rect& box : laid.BoxesOf(begin, end))
            canvas.Fill(box.Moved(place), Colour{0.89f, 0.68f, 0.28f, 0.35f});
    DrawLaid(canvas, place);
    if (focused && std::fmod(engine::Clock::RealNow(), 1.) < 0.6) {
        // While the text is empty the prompt is laid out, so the caret stands at its beginning.
        // Otherwise it stands behind the unfinished characters.
        const Rect mark = GetText().empty() && composing.empty()
                              ? laid.CaretAt(0)
                              : laid.CaretAt(ToVisible(caret) + static_cast<uint32_t>(composing.size()));
        canvas.Fill({mark.x + place.x, mark.y + place.y, 3, mark.height}, *Theme::FindColour("accent"));
    }
    canvas.Pop();
}

}
