#pragma once

#include "engine/draw/Window.h"
#include "toolkit/Text.h"

namespace ui {

// What the player types.
class TextInput : public Text {
public:
    enum class Kind : uint8_t { Text, Number, Password };

    // Raises no change.
    void SetText(const std::string& value) override;
    const std::string& GetPrompt() const { return prompt; }
    void SetPrompt(std::string value) { prompt = std::move(value); }
    // In the units in which players' limits are told; 0 for none.
    void SetMaxLength(int value) { maxLength = value; }
    void SetKind(Kind value);

    void Focus();
    bool IsFocused() const;

    // Typed by the player.
    void Type(std::string_view typed);
    void Press(engine::Key key, bool shift);

    // What the player typed has changed the text.
    Signal onChange;
    // The enter key in a single line.
    Signal onSubmit;
    Signal onFocus, onBlur;

    bool Set(std::string_view attribute, const std::string& value) override;
    void Draw(engine::Canvas& canvas) override;

protected:
    engine::TextLayout Lay(const std::string& shown, const engine::TextFormat& format) const override;
    void TouchBegan(Event& event) override;
    void TouchMoved(Event& event) override;
    void OnDisable() override;

private:
    friend class Stage;

    void Replace(std::string_view typed);
    void MoveTo(uint32_t offset, bool select);
    uint32_t Step(uint32_t from, int by) const;
    std::string_view Selected() const;

    std::string prompt, composing;
    Kind kind = Kind::Text;
    int maxLength = 0;
    // The caret and the other end of the selection, in bytes.
    uint32_t caret = 0, anchor = 0;
    float scrolled = 0;
};

}
