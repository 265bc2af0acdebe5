/*
 * Passes text, icon and colour on to the children named title and icon, looked up afresh at each
 * call, so they may be added or replaced later. Without the child, setting the text or icon falls
 * back to Node, while Fill and SetColour do nothing.
 */
#include "toolkit/widgets/Label.h"

#include "toolkit/design/Values.h"

namespace ui {

Ref<ui::Text> Label::GetTitle() const
{
    return HasChild("title") ? GetChild<ui::Text>("title") : nullptr;
}

std::string Label::GetText() const
{
    const auto title = GetTitle();
    return title ? title->GetText() : std::string();
}

void Label::SetText(const std::string& value)
{
    const auto title = GetTitle();
    title ? title->SetText(value) : Node::SetText(value);
}

std::string Label::GetIcon() const
{
    return HasChild("icon") ? GetChild("icon")->GetIcon() : std::string();
}

void Label::SetIcon(const std::string& address)
{
    HasChild("icon") ? GetChild("icon")->SetIcon(address) : Node::SetIcon(address);
}

void Label::Fill(std::initializer_list<Argument> arguments)
{
    if (const auto title = GetTitle()) title->Fill(arguments);
}

void Label::SetColour(Colour value)
{
    if (const auto title = GetTitle()) title->SetColour(value);
}

bool Label::Set(std::string_view attribute, const std::string& value)
{
    // Goes through the child's own Set and not SetText, because a RichText turns on its marks
    // there.
    if (attribute == "text" && GetTitle()) return GetTitle()->Set("text", value);
    if (attribute == "colour") return SetColour(ReadColour(value)), true;
    return Container::Set(attribute, value);
}

}
