/*
 * Shows a task's text and the merit it earns, read from the config row that SetData was given.
 */
#include "client/events/merit/PanelBattleMeritTaskItem.h"

#include "config/tables/daily.h"

PANEL(PanelBattleMeritTaskItem, nodes(GTaskTitleText, GTaskValueText));

void PanelBattleMeritTaskItem::SetData(const DailyMeritTask& meritTask)
{
    // Keeps the address and no copy, so the row must outlive this item.
    _meritTask = &meritTask;
    SkeinPanel::SetData();
}

void PanelBattleMeritTaskItem::UpdateView()
{
    GTaskTitleText->SetText(_meritTask->explain());
    GTaskValueText->SetText(std::to_string(_meritTask->rewardMerit));
}
