#pragma once

#include "toolkit/widgets/Text.h"

#include <map>
#include <memory>

namespace ui {

// Text with marks in it: [color=#ff0000]..[/color], [size=30]..[/size], [b] [i] [u] [s], [url=data]..[/url],
// [img=40,40]ui://package/picture[/img]. Other brackets are text.
class RichText : public Text {
public:
    // As it is: anybody may have written it.
    void SetText(const std::string& value) override { Write(value, false); }
    void SetText(const Marked& value) { Write(value.text, true); }

    // What players wrote goes through this before it stands between marks.
    static std::string Escape(std::string_view text);
    // Fills placeholders of a text with marks. What is filled in is escaped, unless it is Marked.
    static Marked Format(std::string_view format, std::initializer_list<Argument> arguments);
    void Fill(std::initializer_list<Argument> arguments) override { SetText(Format(GetDesigned(), arguments)); }

    struct Glyph {
        std::string address;
        Vector2 size{};
    };
    // Pictures that stand in place of a character. Many texts share them.
    using Glyphs = std::map<char32_t, Glyph>;
    const std::shared_ptr<const Glyphs>& GetGlyphs() const { return glyphs; }
    void SetGlyphs(std::shared_ptr<const Glyphs> value);

    // The event's data is the link's, and stays with the click that follows. Beside links a click has none.
    Signal onLink;

    bool Set(std::string_view attribute, const std::string& value) override;

protected:
    Laid Lay(const engine::TextStyle& style, const engine::TextFormat& format) const override;
    void Clicked(Event& event) override;
    bool TakesTouches() const override;

private:
    void Write(const std::string& value, bool marked);

    bool hasMarks = false;
    std::shared_ptr<const Glyphs> glyphs;
};

}
