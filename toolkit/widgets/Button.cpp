/*
 * Gives a label a selected state that taps, code and a controller's page can change, and picks its
 * skin from that state. A tap passes through Clicked, which raises onChange and then moves the
 * page; SetSelected and PageChanged change the state without raising it. The constructor asks for
 * a least size of 88 by 88.
 */
#include "toolkit/widgets/Button.h"

#include "toolkit/design/Theme.h"
#include "toolkit/design/Values.h"
#include "toolkit/stage/Touch.h"
#include "toolkit/widgets/List.h"

#include <stdexcept>

namespace ui {

namespace {

// What a finger can hit without looking.
constexpr Vector2 TouchSize{88, 88};
constexpr float MarkSize = 44;

}

Button::Button()
{
    Placing wanted = GetPlacing();
    wanted.least = TouchSize;
    SetPlacing(wanted);
}

void Button::SetSelected(bool value)
{
    if (selected == value) return;
    selected = value;
    // Only a radio button going on has to look at its siblings; going off leaves them alone, so a
    // group may have none selected.
    if (!value || mode != Mode::Radio || !GetParent()) return;
    const Ref<Container> parent = GetParent();
    for (int i = 0; i < parent->CountChildren(); i++) {
        const auto other = parent->GetChild(i).As<Button>();
        if (other && other != this && other->mode == Mode::Radio && other->GetGroup() == GetGroup())
            other->selected = false;
    }
}

void Button::SetPage(Ref<Controller> controller, int index)
{
    page = controller;
    pageIndex = index;
    if (!controller) return;
    controller->Bind(*this);
    // Called at once so that the button matches the page that is already selected, without waiting
    // for the next change.
    PageChanged(*controller);
}

void Button::PageChanged(const Controller& controller)
{
    if (page.Address() == &controller) selected = controller.GetSelectedIndex() == pageIndex;
}

void Button::Clicked(Event&)
{
    if (mode == Mode::Common && !page) return;
    const bool before = selected;
    if (mode == Mode::Check && !page)
        SetSelected(!selected);
    else
        SetSelected(true);
    // A tap on a radio or paged button that is already selected ends here: such a tap can switch
    // on but not off.
    if (selected == before) return;
    Event change(this);
    onChange.Raise(change);
    // Asked again after the handlers, since one of them may have cleared the selection.
    if (page && selected) page->SetSelectedIndex(pageIndex);
}

bool Button::Set(std::string_view attribute, const std::string& value)
{
    if (attribute == "look") {
        if (!Theme::FindSkin(value)) throw std::invalid_argument("the theme has no look \"" + value + '"');
        return look = value, true;
    }
    if (attribute == "mode") return mode = ReadWord<Mode>(value, {"common", "check", "radio"}), true;
    if (attribute == "selected") return SetSelected(ReadBool(value)), true;
    return Label::Set(attribute, value);
}

void Button::DrawBack(engine::Canvas& canvas)
{
    const Vector2 size = GetSize();
    if (look == "check" || look == "radio")
        return Theme::DrawMark(canvas, {0, (size.y - MarkSize) / 2, MarkSize, MarkSize}, look == "radio", selected);
    const bool down = Touch::IsDown(*this);
    // Disabled wins over pressed, and pressed over selected.
    const auto state = !IsEnabled() ? Theme::State::Disabled
                       : down       ? Theme::State::Down
                       : selected   ? Theme::State::Selected
                                    : Theme::State::Up;
    if (const Skin* box = Theme::FindSkin(look, state)) box->Draw(canvas, {0, 0, size.x, size.y});
}

}
