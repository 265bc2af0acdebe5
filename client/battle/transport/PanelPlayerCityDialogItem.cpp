/*
 * Shows a city's name, its owner's name and whether it is a capital. A click on the panel runs the
 * callback from SetData, with which the dialog selects this city.
 */
#include "client/battle/transport/PanelPlayerCityDialogItem.h"

PANEL(PanelPlayerCityDialogItem, nodes(GCityName, GRoleName), clicks(), controllers(isSelected, isCapital));

void PanelPlayerCityDialogItem::SetData(const Shared<PlayerCityListItem>& itemInfo, std::function<void()> chosen)
{
    _playerCityInfo = itemInfo;
    _clickCallback = std::move(chosen);
    SkeinPanel::SetData();
}

void PanelPlayerCityDialogItem::Start()
{
    Panel->onClick.Add(this, [this](ui::Event&) { _clickCallback(); });
    SetStart();
}

void PanelPlayerCityDialogItem::UpdateView()
{
    // The city is dereferenced here, so SetData must have been given one.
    SetPage("isCapital", _playerCityInfo->capital);
    GCityName->SetText(_playerCityInfo->name());
    GRoleName->SetText(_playerCityInfo->roleNname());
}
