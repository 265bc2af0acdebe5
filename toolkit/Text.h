#pragma once

#include "engine/text/TextLayout.h"
#include "toolkit/Format.h"
#include "toolkit/Node.h"

#include <map>

namespace ui {

// Plain text. A size that its design leaves open follows the text.
class Text : public Node {
public:
    std::string GetText() const override { return text; }
    void SetText(const std::string& value) override;

    // The text as it was designed, with its placeholders filled: "{0} of {1:N0}". May be called again and again.
    void Fill(std::initializer_list<Argument> arguments) { SetText(Format(designed, arguments)); }
    // For "{name=default}" in the text.
    void SetVariable(const std::string& name, std::string value);

    Colour GetColour() const { return style.colour; }
    void SetColour(Colour value);
    float GetFontSize() const { return style.size; }
    void SetFontSize(float value);
    const engine::TextStyle& GetStyle() const { return style; }
    void SetStyle(const engine::TextStyle& value);
    void SetFormat(const engine::TextFormat& value);

    // Measured at once, without any limit that the node's own size sets.
    Vector2 GetTextSize() const;

    bool Set(std::string_view attribute, const std::string& value) override;
    void Draw(engine::Canvas& canvas) override;

protected:
    // The text in styles, at this width.
    virtual engine::TextLayout Lay(const std::string& shown, const engine::TextFormat& format) const;
    Vector2 Measure(float width) const override;
    void Arranged() override;
    void Changed();
    const engine::TextLayout& GetLayout() const;
    Vector2 GetTextPlace() const;
    const std::string& GetShown() const { return shown; }

    engine::TextStyle style;
    engine::TextFormat format;

private:
    void Show();

    std::string text, designed, shown;
    std::map<std::string, std::string> variables;
    // Where the text stands in a node that is higher.
    float down = 0.5f;
    bool shrinks = false;
    mutable engine::TextLayout layout;
    mutable float layoutWidth = -1;
};

}
