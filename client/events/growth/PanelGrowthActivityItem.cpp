/*
 * Keeps a shared task and the owner's claim callback, then draws the task's text, progress,
 * rewards and button state.
 */
#include "client/events/growth/PanelGrowthActivityItem.h"

#include "client/ui/goods/RewardIcons.h"

PANEL(PanelGrowthActivityItem, nodes(GMissionTitleText, GProgress, GRewardList), clicks(OnReceiveClick),
      controllers(MissionButton_State, MissionDesc_State));

void PanelGrowthActivityItem::SetData(Shared<DeadlineMissionInfo> missionInfo, std::function<void()> claim)
{
    _deadlineMissionInfo = std::move(missionInfo);
    _receiveClickCallback = std::move(claim);
    SkeinPanel::SetData();
}

void PanelGrowthActivityItem::UpdateView()
{
    GMissionTitleText->SetText(_deadlineMissionInfo->GetProgressContent());
    GProgress->SetText(_deadlineMissionInfo->GetProgressTask());
    ShowRewards(GRewardList, _deadlineMissionInfo->rewards);
    // Every state but NotFinished shares one page.
    SetPage("MissionDesc_State", _deadlineMissionInfo->_state != DeadlineMissionInfo::State::NotFinished);
    // The state's number is the page, so the order of DeadlineMissionInfo::State must match this
    // controller's pages.
    SetPage("MissionButton_State", static_cast<int32_t>(_deadlineMissionInfo->_state));
}
