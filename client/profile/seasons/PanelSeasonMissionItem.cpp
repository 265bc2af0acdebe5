/*
 * Draws one season task: a button page for how far it has come, a progress text and its first
 * reward. SetData keeps the task and the claim callback, and a click calls that callback when the
 * task's state is Finished.
 */
#include "client/profile/seasons/PanelSeasonMissionItem.h"

#include "client/core/texts/Localization.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"
#include "toolkit/design/Format.h"

PANEL(PanelSeasonMissionItem, nodes(Content, Goods), clicks(OnGetRewardClick), controllers(MissionButton_State));

void PanelSeasonMissionItem::SetData(Shared<DeadlineMissionInfo> info, const DeadlineActiveInfo& activity,
                                     std::function<void()> claim)
{
    _info = std::move(info);
    _receiveClickCallback = std::move(claim);

    using State = DeadlineMissionInfo::State;
    // A finished task counts as such here once the activity's missions have started; until then
    // the page is "waiting" and the text is the unfinished one, whatever the state.
    const bool isFinished = activity.GetMissionIsStart() && _info->_state == State::Finished;
    SetPage("MissionButton_State", !activity.GetMissionIsStart()         ? "waiting"
                                   : isFinished                          ? "ready"
                                   : _info->_state == State::NotFinished ? "going"
                                                                         : "done");
    Content->SetText(
        ui::Format(Localization::Get(isFinished ? "SEASON_TASK_PROCESS_FINSHED" : "SEASON_TASK_PROCESS_UNFINSHED"),
                   {_info->GetProgressContent(), _info->GetProgressTask()}));
    // Leaving here keeps front() from being called on an empty list, which would be undefined.
    // Further rewards are not drawn.
    Goods->SetVisible(!_info->rewards.empty());
    if (_info->rewards.empty()) return;
    const auto [id, count] = _info->rewards.front();
    if (const auto icon = SkeinManager::CreateGLoaderObject<PanelPartGoods>(Goods)) icon->SetData(id, count);
}

void PanelSeasonMissionItem::OnGetRewardClick(ui::Event&)
{
    if (_info->_state == DeadlineMissionInfo::State::Finished) _receiveClickCallback();
}
