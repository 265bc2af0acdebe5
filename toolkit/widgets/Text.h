#pragma once

#include "engine/text/TextLayout.h"
#include "toolkit/design/Format.h"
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
    virtual engine::TextLayout Lay(const engine::TextStyle& style, const engine::TextFormat& format) const;
    Vector2 Measure(float width) override;
    // Up to date for the node's width.
    const engine::TextLayout& GetLayout() const;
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
    mutable engine::TextLayout layout;
    mutable float layoutWidth = -1;
};

}
