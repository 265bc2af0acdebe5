/*
 * Turns a text with marks in square brackets into styled spans, pictures and links, and reports
 * taps on the links. Lay sends the shown text through a fresh Marks, which reads it once from left
 * to right; a text without marks is escaped first and takes the same path. Spans refer to pictures
 * and links by number, which lets Clicked turn the link under the finger back into its address.
 */
#include "toolkit/widgets/RichText.h"

#include "toolkit/design/Package.h"
#include "toolkit/design/Theme.h"
#include "toolkit/design/Values.h"
#include "toolkit/widgets/Glyphs.h"

#include <stdexcept>
#include <utility>

namespace ui {

namespace {

// Stands before what is text and would else be read: a bracket, or a quote in a mark. Nobody can type it.
constexpr char Literal = '\x1b';

}

// Reads a text with marks into spans.
class Marks {
public:
    Marks(const RichText::Glyphs& glyphs, const engine::TextStyle& style) : glyphs(glyphs)
    {
        // The base style, which End never removes, so that open.back() is always there.
        open.push_back({"", style, -1});
    }
    // By the numbers that the spans have.
    std::vector<Picture> pictures;
    std::vector<std::string> links;

    std::vector<engine::TextSpan> Read(std::string_view text)
    {
        while (!text.empty()) {
            // A Literal at the very end has nothing to guard and falls through to plain text.
            if (text[0] == Literal && text.size() > 1) {
                written += text[1];
                text.remove_prefix(2);
            } else if (size_t length = text[0] == '[' ? ReadMark(text) : 0; length > 0) {
                text.remove_prefix(length);
            } else {
                text.remove_prefix(ReadPlain(text));
            }
        }
        Close();
        return std::move(spans);
    }

private:
    struct Open {
        std::string name;
        engine::TextStyle style;
        int link;
    };

    // Ends the current span. It must run before the innermost style changes, or text already read
    // would take on the new style.
    void Close()
    {
        if (!written.empty()) spans.push_back({std::exchange(written, {}), open.back().style, open.back().link});
    }

    size_t ReadPlain(std::string_view text)
    {
        size_t length = 0;
        if (const auto* glyph = FindGlyph(glyphs, text, length)) {
            AddPicture(glyph->address, glyph->size);
            return length;
        }
        written.append(text.substr(0, length));
        return length;
    }

    void AddPicture(const std::string& address, Vector2 size)
    {
        Close();
        Picture picture(address);
        // A width of 0 stands for the picture's own size.
        if (size.x <= 0) size = picture.GetSize();
        engine::TextSpan span{"", open.back().style, open.back().link};
        span.picture = static_cast<int>(pictures.size());
        span.pictureSize = size;
        pictures.push_back(std::move(picture));
        spans.push_back(std::move(span));
    }

    // The length of a mark that begins here, or 0 when this is text.
    size_t ReadMark(std::string_view text)
    {
        try {
            return TryMark(text);
        } catch (const std::invalid_argument&) { // its value is none
            // The bracket is then read as plain text. Nothing has to be undone, as Begin and
            // ReadPicture read their values before they change any state.
            return 0;
        }
    }

    size_t TryMark(std::string_view text)
    {
        // For "[size=30]" the end is 8, the name is size, the value is 30, and 9 characters are
        // used up.
        const size_t end = text.find(']');
        if (end == text.npos) return 0;
        const std::string_view inside = text.substr(1, end - 1);
        if (inside.starts_with('/')) return End(inside.substr(1)) ? end + 1 : 0;
        const size_t equals = inside.find('=');
        const std::string_view name = inside.substr(0, equals);
        const std::string_view value = equals == inside.npos ? std::string_view() : inside.substr(equals + 1);
        if (name == "img") return ReadPicture(text, end + 1, value);
        return Begin(name, value) ? end + 1 : 0;
    }

    bool Begin(std::string_view name, std::string_view value)
    {
        // Starts from a copy of the innermost style, so that marks within marks add up.
        Open begun = open.back();
        begun.name = name;
        if (name == "b")
            begun.style.bold = true;
        else if (name == "i")
            begun.style.italic = true;
        else if (name == "u")
            begun.style.underline = true;
        else if (name == "s")
            begun.style.strike = true;
        else if (name == "color") {
            const auto colour = Colour::FromText(value);
            const Colour* named = Theme::FindColour(value);
            if (!colour && !named) return false;
            begun.style.colour = colour ? *colour : *named;
        } else if (name == "size") {
            begun.style.size = ReadNumber(value);
            if (begun.style.size < 1 || begun.style.size > 400) return false;
        } else if (name == "url") {
            begun.link = static_cast<int>(links.size());
            begun.style.underline = true;
            links.emplace_back(value);
        } else {
            return false;
        }
        Close();
        open.push_back(std::move(begun));
        return true;
    }

    // Ends the innermost mark of that name, and those in it that were left open.
    bool End(std::string_view name)
    {
        // In "[b][i]x[/b]" the stack is base, b, i; b is found at 1, and cutting the stack to 1
        // takes i with it. Entry 0 is out of reach, so an end without a beginning stays text.
        for (size_t i = open.size() - 1; i > 0; i--) {
            if (open[i].name != name) continue;
            Close();
            open.resize(i);
            return true;
        }
        return false;
    }

    size_t ReadPicture(std::string_view text, size_t begin, std::string_view size)
    {
        constexpr std::string_view End = "[/img]";
        const size_t end = text.find(End, begin);
        if (end == text.npos) return 0;
        const Vector2 wanted = size.empty() ? Vector2(0) : glm::clamp(ReadPair(size), Vector2(0), Vector2(1024));
        // What stands between the two marks is the address, taken whole and not searched for
        // marks.
        AddPicture(std::string(text.substr(begin, end - begin)), wanted);
        return end + End.size();
    }

    const RichText::Glyphs& glyphs;
    std::vector<Open> open;
    std::vector<engine::TextSpan> spans;
    std::string written;
};

std::string RichText::Escape(std::string_view text)
{
    std::string escaped;
    for (char each : text) {
        // A Literal in the text itself is dropped, or it could cancel the one that is put before a
        // bracket.
        if (each == Literal) continue;
        // A closing bracket needs none, as it means nothing without an opening one.
        if (each == '[' || each == '"') escaped += Literal;
        escaped += each;
    }
    return escaped;
}

Marked RichText::Format(std::string_view format, std::initializer_list<Argument> arguments)
{
    std::vector<Argument> escaped(arguments);
    // Only the arguments are escaped: a name with "[b]" in it shows as typed, while the marks of
    // the format itself still work.
    for (Argument& each : escaped)
        if (auto* text = std::get_if<std::string>(&each.value)) *text = Escape(*text);
    return {ui::Format(format, escaped)};
}

void RichText::Write(const std::string& value, bool marked)
{
    // The flag alone changes how the same text looks, so it counts as a change even if the text
    // stays as it was.
    if (std::exchange(hasMarks, marked) != marked) Changed();
    Text::SetText(value);
}

bool RichText::Set(std::string_view attribute, const std::string& value)
{
    if (attribute == "text") hasMarks = true;
    return Text::Set(attribute, value);
}

void RichText::SetGlyphs(std::shared_ptr<const Glyphs> value)
{
    glyphs = std::move(value);
    Changed();
}

Text::Laid RichText::Lay(const engine::TextStyle& style, const engine::TextFormat& format) const
{
    // Static, because Marks keeps only a reference to its glyphs.
    static const Glyphs none;
    Marks marks(glyphs ? *glyphs : none, style);
    const auto spans = marks.Read(hasMarks ? shown : Escape(shown));
    return {engine::TextLayout(spans, format), std::move(marks.pictures), std::move(marks.links)};
}

bool RichText::TakesTouches() const
{
    // A text with links takes touches even where one without them would not.
    return !GetLayout().GetLinks().empty() || Text::TakesTouches();
}

void RichText::Clicked(Event& event)
{
    // The place goes from the stage to the node and from there to the text, whose corner the
    // layout counts from.
    const int link = GetLayout().LinkAt(FromStage(event.place) - GetTextPlace());
    if (link < 0) return;
    event.data = GetLaid().links[link];
    onLink.Raise(event);
}

}
