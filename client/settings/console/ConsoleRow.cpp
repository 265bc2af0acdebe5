/*
 * Shows a name with one or two buttons, and runs the stored action of the button that is clicked.
 */
#include "client/settings/console/ConsoleRow.h"

PANEL(ConsoleRow, nodes(NameText, FirstBtn, SecondBtn), clicks(OnFirstClick, OnSecondClick), controllers(IsCurrent));

void ConsoleRow::SetData(const std::string& name, bool isCurrent, Action firstAction, Action secondAction)
{
    _first = std::move(firstAction);
    _second = std::move(secondAction);
    NameText->SetText(name);
    FirstBtn->SetText(_first.title);
    SecondBtn->SetText(_second.title);
    SecondBtn->SetVisible(bool(_second.run));
    SetPage("IsCurrent", isCurrent);
}

// It may take this very row away.
void ConsoleRow::Run(const Action& action)
{
    // The action is a field of the row; the copy keeps the callback alive until it returns.
    const auto run = action.run;
    run();
}

void ConsoleRow::OnFirstClick(ui::Event&)
{
    Run(_first);
}

void ConsoleRow::OnSecondClick(ui::Event&)
{
    Run(_second);
}
