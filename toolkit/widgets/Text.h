#pragma once

#include "engine/text/TextLayout.h"
#include "toolkit/design/Format.h"
#include "toolkit/design/Picture.h"
#include "toolkit/stage/Node.h"

#include <map>

namespace ui {

// Plain text. A size that its design leaves open follows the text.
class Text : public Node {
public:
    Text();

    std::string GetText() const override { return text; }
    void SetText(const std::string& value) override;

    // The text as it was designed, with its placeholders filled: "{0} of {1:N0}". May be called again and again.
    virtual void Fill(std::initializer_list<Argument> arguments) { SetText(Format(designed, arguments)); }
    const std::string& GetDesigned() const { return designed; }
    // For "{name=default}" in the designed text.
    void SetVariable(const std::string& name, std::string value);

    Colour GetColour() const { return style.colour; }
    void SetColour(Colour value);
    const engine::TextStyle& GetStyle() const { return style; }
    void SetStyle(const engine::TextStyle& value);

    // Of what is written, which may be less than the node's own size.
    Vector2 GetTextSize() const;

    bool Set(std::string_view attribute, const std::string& value) override;
    void Draw(engine::Canvas& canvas) override;

protected:
    // What is written in its place, with the pictures and links that its numbers stand for.
    struct Laid {
        engine::TextLayout layout;
        std::vector<Picture> pictures;
        std::vector<std::string> links;
    };
    virtual Laid Lay(const engine::TextStyle& style, const engine::TextFormat& format) const;
    Vector2 Measure(float width) override;
    // Up to date for the node's width.
    const Laid& GetLaid() const;
    const engine::TextLayout& GetLayout() const { return GetLaid().layout; }
    void DrawLaid(engine::Canvas& canvas, Vector2 place) const;
    Vector2 GetTextPlace() const;
    void Changed();

    // What is written, with its variables filled.
    std::string shown;

private:
    void Show();
    void LayFor(float width) const;

    std::string text, designed;
    std::map<std::string, std::string, std::less<>> variables;
    bool isDesigned = false;

    engine::TextStyle style;
    engine::TextFormat format;
    // Where the text stands in a node that is higher, from 0 to 1.
    float down = 0.5f;
    bool shrinks = false;
    mutable Laid laid;
    mutable float laidWidth = -1;
};

}
