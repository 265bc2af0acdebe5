/*
 * Draws one row of the list of possible owner cities and reports a click on it through the
 * callback it was given. The row decides nothing itself; its list handles the choice.
 */
#include "client/battle/cities/PanelChangeOwnerItem.h"

PANEL(PanelChangeOwnerItem, nodes(GTitleText, GLevelText, GDistenceText, GAreaText));

void PanelChangeOwnerItem::SetData(const Shared<OwnerCityInfo>& city, std::function<void()> select)
{
    _cityInfo = city;
    _select = std::move(select);
    SkeinPanel::SetData();
}

void PanelChangeOwnerItem::Start()
{
    // Calls _select untested, so SetData must have been given a callable function.
    Panel->onClick.Add(this, [this](ui::Event&) { _select(); });
    SetStart();
}

void PanelChangeOwnerItem::UpdateView()
{
    GTitleText->SetText(_cityInfo->name());
    GLevelText->Fill({_cityInfo->level});
    GDistenceText->SetText(std::to_string(_cityInfo->distance));
    GAreaText->SetText(std::to_string(_cityInfo->affiliated));
}
