/*
 * Shows one group's name and size, and passes a tap to the callback with true for the arrow and
 * false for the rest of the row.
 */
#include "client/battle/troops/PanelSelectTroopListItem1.h"

#include "client/battle/troops/PanelSelectTroopList.h"

PANEL(PanelSelectTroopListItem1, nodes(Name, Num), clicks(OnItemClick, OnItemArrowClick));

void PanelSelectTroopListItem1::SetData(const ArmyGroup& group, std::function<void(bool)> chosen)
{
    _armyGroup = group;
    _selectedCallback = std::move(chosen);
    SkeinPanel::SetData();
}

void PanelSelectTroopListItem1::UpdateView()
{
    Name->SetText(PanelSelectTroopList::GroupName(_armyGroup.id));
    Num->SetText(std::to_string(_armyGroup.armynum));
}

void PanelSelectTroopListItem1::Choose(ui::Event& event, bool isOpened)
{
    // Stopped first, so that a tap on the arrow isn't handled as a tap on the row too.
    event.Stop();
    if (_selectedCallback) _selectedCallback(isOpened);
}
