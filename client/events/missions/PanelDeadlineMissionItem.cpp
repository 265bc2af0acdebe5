/*
 * Draws a task's row and handles its two buttons. A finished task is either claimed through the
 * callback given to SetData or, if it is an exchange that can be repeated, through a box that asks
 * for the count and then sends the request itself. The reminder belongs to the activity, so it is
 * read and stored by the activity's id.
 */
#include "client/events/missions/PanelDeadlineMissionItem.h"

#include "client/events/DeadlineMissionManager.h"
#include "client/events/missions/PanelActiveMessageBox.h"
#include "client/ui/goods/RewardIcons.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/activity.h"

#include <algorithm>

PANEL(PanelDeadlineMissionItem, nodes(ProgressTask, Content, ExchangeTextField, RewardList, Reminder),
      clicks(OnGetRewardClick, OnReminderClick), controllers(MissionButton_State, MissionDesc_State, ExchangeTime));

void PanelDeadlineMissionItem::SetData(Shared<DeadlineMissionInfo> info, Shared<DeadlineActiveInfo> activeInfo,
                                       std::function<void()> claim)
{
    _info = std::move(info);
    _activeInfo = std::move(activeInfo);
    _receiveClickCallback = std::move(claim);
    SkeinPanel::SetData();
}

// The reward can be taken several times, each time for goods.
static bool AsksHowOften(const DeadlineMissionInfo& task)
{
    const ActivityTask* row = task.active_task;
    return row && row->tValue2 > 0 && row->exchangeNum > 0 && !task.rewards.empty();
}

void PanelDeadlineMissionItem::UpdateView()
{
    using State = DeadlineMissionInfo::State;
    Reminder->SetSelected(DeadlineMissionManager::IsReminderOn(_activeInfo->activityId));
    // Until the activity has started, the button waits, whatever the state of the task.
    SetPage("MissionButton_State", !_activeInfo->GetMissionIsStart()     ? "waiting"
                                   : _info->_state == State::Finished    ? "ready"
                                   : _info->_state == State::NotFinished ? "going"
                                                                         : "done");
    SetPage("MissionDesc_State", _activeInfo->GetMissionIsStart() && _info->_state == State::Finished);
    Content->SetText(_info->GetProgressContent());
    ProgressTask->SetText(_info->GetProgressTask());
    ShowRewards(RewardList, _info->rewards);
    SetPage("ExchangeTime", _info->IsExchange());
    ExchangeTextField->SetText(std::to_string(_info->_exchange));
}

void PanelDeadlineMissionItem::OnReminderClick(ui::Event&)
{
    DeadlineMissionManager::SetReminder(_activeInfo->activityId, Reminder->IsSelected());
}

void PanelDeadlineMissionItem::OnGetRewardClick(ui::Event&)
{
    if (_info->_state != DeadlineMissionInfo::State::Finished) return;
    if (!AsksHowOften(*_info)) return _receiveClickCallback();
    const ActivityTask& row = *_info->active_task;
    // Limited by the exchanges left and by what the goods pay for. With 10 allowed, 4 taken, 35
    // held and a price of 10, that is min(6, 3) = 3.
    const int32_t most = std::min(row.exchangeNum - _info->_rewardNum, _info->_progress / row.tValue2);
    // Nothing to choose, and the box can't work with a limit below 1.
    if (most < 1) return;
    UIManager::Instance()->AddPopupPanel<PanelActiveMessageBox>()->SetData(
        {.cost = {row.tValue1, row.tValue2}, .held = _info->_progress, .reward = _info->rewards.front(), .most = most},
        [task = _info](int32_t count) {
            DeadlineMissionManager::Instance()->sendGetLobbyRoleActivityGetReward(task->_activeId, task->_taskId,
                                                                                  count);
        });
}
