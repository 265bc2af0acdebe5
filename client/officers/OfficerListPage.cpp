/*
 * Connects an officer page with its filter: Filter passes officers in, and the callback from
 * StartFilter stores the resulting list and redraws.
 */
#include "client/officers/OfficerListPage.h"

#include "client/ui/panels/SkeinManager.h"

void OfficerListPage::StartFilter(bool needLocked)
{
    _panelOfficerSelectCondition = SkeinManager::AddComponentScript<PanelOfficerSelectCondition>(GPanelSelectCondition);
    _panelOfficerSelectCondition->SetData(
        [this](const auto& officers) {
            _sortList = officers;
            TryUpdateView();
        },
        GSelectConditionButton, Panel->GetController("showSelectCondition"), needLocked);
}

void OfficerListPage::Filter(const OwnedOfficers& owned, int32_t gangOfficerId)
{
    // StartFilter must have run before, since it creates the filter.
    _panelOfficerSelectCondition->SetOfficerInfo(owned, gangOfficerId);
}
