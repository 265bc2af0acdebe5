/*
 * Fills the window with a mission's name and rewards, and hands the player's claim to the callback
 * that came with SetData.
 */
#include "client/ui/goods/PanelTaskComplete.h"

#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/mission.h"

PANEL(PanelTaskComplete, nodes(TaskDesc, RewardList), clicks(OnRewardClick));

void PanelTaskComplete::SetData(const Mission& mission, std::function<void()> submit)
{
    _mission = &mission;
    _SubmitCallback = std::move(submit);
    SkeinPanel::SetData();
}

void PanelTaskComplete::UpdateView()
{
    TaskDesc->SetText(_mission->name());
    RewardList->ReturnItems();
    for (const auto& [id, count] : _mission->Rewards())
        if (const auto item = SkeinManager::GListAddItemFromPool<PanelPartGoods>(RewardList)) item->SetData(id, count);
}

void PanelTaskComplete::OnRewardClick(ui::Event&)
{
    // Taking the callback out first lets it run at most once, and as a local it outlasts whatever
    // Close does to the panel.
    const auto submit = std::exchange(_SubmitCallback, nullptr);
    Close();
    if (submit) submit();
}
