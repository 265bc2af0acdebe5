#pragma once

#include "toolkit/Label.h"

namespace ui {

// Its controller "button" has the pages up, down, over, selected and disabled.
class Button : public Label {
public:
    // Radio buttons of one parent, or of one list, go out when another goes on.
    enum class Mode : uint8_t { Common, Check, Radio };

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
    void Draw(engine::Canvas& canvas) override;

protected:
    void Clicked(Event& event) override;
    void TouchBegan(Event& event) override;
    void TouchEnded(Event& event) override;

private:
    friend class Controller;
    friend class List;

    void ShowState();

    Mode mode = Mode::Common;
    bool selected = false, down = false;
    Ref<Controller> page;
    int pageIndex = -1;
};

}
