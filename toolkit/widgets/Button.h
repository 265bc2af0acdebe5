#pragma once

#include "toolkit/widgets/Label.h"

namespace ui {

// A label that can be pressed, and switched when its mode says so.
class Button : public Label {
public:
    // A radio button goes out when another of the same parent goes on.
    enum class Mode : uint8_t { Common, Check, Radio };

    Button();

    Mode GetMode() const { return mode; }
    void SetMode(Mode value) { mode = value; }
    bool IsSelected() const { return selected; }
    // Raises nothing.
    void SetSelected(bool value);

    // Selected with this page of a controller: a tap selects the page, the page selects the button.
    void SetPage(Ref<Controller> controller, int page);

    // The player has switched it. Comes before the click handlers.
    Signal onChange;

    bool Set(std::string_view attribute, const std::string& value) override;

protected:
    void Clicked(Event& event) override;
    void PageChanged(const Controller& controller) override;
    void DrawBack(engine::Canvas& canvas) override;
    bool TakesTouches() const override { return true; }

private:
    std::string look;
    Mode mode = Mode::Common;
    bool selected = false;
    Ref<Controller> page;
    int pageIndex = -1;
};

}
