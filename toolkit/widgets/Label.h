#pragma once

#include "toolkit/stage/Container.h"
#include "toolkit/widgets/Text.h"

namespace ui {

// A component with a text and an icon: its children "title" and "icon".
class Label : public Container {
public:
    std::string GetText() const override;
    void SetText(const std::string& value) override;
    std::string GetIcon() const override;
    void SetIcon(const std::string& address) override;
    void Fill(std::initializer_list<Argument> arguments);
    void SetColour(Colour value);
    // The text itself, which may be a rich text or an input; none when it has no text.
    Ref<ui::Text> GetTitle() const;

    bool Set(std::string_view attribute, const std::string& value) override;
};

}
