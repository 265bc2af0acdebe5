/*
 * Draws one place in the waiting queue, either with its work or empty.
 */
#include "client/battle/affairs/PanelAffarisBuildWaitItem.h"

#include "client/battle/affairs/PanelAffarisBuildItem.h"

PANEL(PanelAffarisBuildWaitItem, nodes(Icon, State), clicks(OnDeleteClick), controllers(Working_state));

void PanelAffarisBuildWaitItem::SetData(const Shared<WaitQueueBean>& work, std::function<void()> remove)
{
    // Work without a valid kind is treated as an empty place, so the rest of the class only has to
    // test for null.
    _work = work && work->weapType > 0 ? work : nullptr;
    _delete = std::move(remove);
    SkeinPanel::SetData();
}

void PanelAffarisBuildWaitItem::UpdateView()
{
    SetPage("Working_state", bool(_work));
    if (!_work) return;
    PanelAffarisBuildItem::ShowIconOf(Icon, _work->weapType, -1);
    State->SetText(CentreBuildings::WorkText(_work->type, _work->weapType));
}
