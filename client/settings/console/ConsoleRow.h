#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// A line of one of the console's lists, with what can be done to it.
class ConsoleRow : public SkeinPanel {
public:
    Ref<ui::Text> NameText;
    Ref<ui::Button> FirstBtn, SecondBtn;
    void OnFirstClick(ui::Event& event);
    void OnSecondClick(ui::Event& event);

    struct Action {
        std::string title;
        std::function<void()> run;
    };
    void SetData(const std::string& name, bool isCurrent, Action first, Action second = {});

private:
    static void Run(const Action& action);
    Action _first, _second;
};
