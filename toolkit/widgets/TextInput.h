#pragma once

#include "engine/draw/Window.h"
#include "toolkit/widgets/RichText.h"

namespace ui {

// What the player types.
class TextInput : public Text {
public:
    enum class Kind : uint8_t { Text, Number, Password };

    // Raises no change.
    void SetText(const std::string& value) override;
    const std::string& GetPrompt() const { return prompt; }
    void SetPrompt(std::string value);
    // In the units in which players are told limits: a rare character counts as two. 0 for none.
    void SetMaxLength(int value) { maxLength = value; }
    void SetKind(Kind value);
    // What stands there is only proposed: the first tap selects all of it, so that what is typed takes its place.
    // Numbers are always so.
    void SetProposes(bool value) { proposes = value; }
    // Pictures that stand in place of a character.
    void SetGlyphs(std::shared_ptr<const RichText::Glyphs> value);

    bool IsFocused() const;

    void Type(std::string_view typed);
    // Not finished yet in an input method.
    void Compose(std::string_view typed);
    void Press(engine::Key key, bool shift);

    // The player has changed the text.
    Signal onChange;
    // The enter key in a single line.
    Signal onSubmit;
    Signal onFocus, onBlur;

    bool Set(std::string_view attribute, const std::string& value) override;
    void Draw(engine::Canvas& canvas) override;

protected:
    Laid Lay(const engine::TextStyle& style, const engine::TextFormat& format) const override;
    Vector2 Measure(float width) override;
    void TouchBegan(Event& event) override;
    void TouchMoved(Event& event) override;
    void OnDisable() override;
    void Focused(bool isNow) override;
    void Typed(const engine::InputEvent& event) override;
    bool TakesTouches() const override { return true; }
    bool TakesTyping() const override { return true; }

private:
    Laid LayWithPictures(std::string_view text, const engine::TextStyle& style, const engine::TextFormat& format) const;
    void Replace(std::string_view typed);
    void MoveTo(size_t offset, bool select);
    // Where a key leads that goes by lines.
    size_t FindByLine(engine::Key key) const;
    bool IsProposal() const { return proposes || kind == Kind::Number; }
    // The selection, or what lies between the caret and the next border, goes.
    void Erase(size_t other);
    std::string Visible() const;
    // From a place in the text to one in what is seen, where a password has a point for each character and a picture
    // counts as one byte.
    uint32_t ToVisible(size_t offset) const;
    size_t FromVisible(uint32_t offset) const;
    // Scrolls so far that the caret is to be seen.
    Vector2 GetWrittenPlace();

    std::string prompt, composing;
    std::shared_ptr<const RichText::Glyphs> glyphs;
    Kind kind = Kind::Text;
    int maxLength = 0;
    bool manyLines = false;
    bool proposes = false;
    bool hasSelectedAll = false; // by the touch that goes on
    // The caret and the other end of the selection, in bytes.
    size_t caret = 0, anchor = 0;
    Vector2 scrolled{};
};

}
