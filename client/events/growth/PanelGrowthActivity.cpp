/*
 * Shows a chapter of growth tasks with its progress and final reward. A click on any row claims
 * through ClaimTasks for the whole chapter, while the chapter's own button asks for the final
 * reward. The reply to that marks the chapter as done, shows the goods and lets the events panel
 * bring in the next chapter.
 */
#include "client/events/growth/PanelGrowthActivity.h"

#include "client/events/PanelEvents.h"
#include "client/events/entries/ActiviteButtonManager.h"
#include "client/events/growth/PanelGrowthActivityItem.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/RewardIcons.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/activity.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelGrowthActivity, nodes(GTitle, GChapterTitle, GProgress, GTipsBtn, GRewardList, GItemList),
      clicks(OnOnReceiveClick), controllers(chapterBTN_state));

static std::vector<ShowInfo> RewardsOf(const DeadlineActiveInfo& chapter)
{
    return chapter.active_info ? ToRewards(config::ReadGoods(chapter.active_info->reward(), '|', ',', SIZE_MAX))
                               : std::vector<ShowInfo>();
}

void PanelGrowthActivity::UpdateView()
{
    const auto& tasks = _info->tasks;
    // Counts claimed tasks, not finished ones: with 3 claimed and 2 only finished, the text is
    // 3/5.
    const auto claimed = std::ranges::count(tasks, DeadlineMissionInfo::State::GetRewarded,
                                            [](const auto& task) { return task->_state; });
    GTitle->SetText(_info->GetTabTitle());
    GChapterTitle->SetText(_info->GetTitle());
    GTipsBtn->SetTooltip(_info->GetContent());
    GProgress->SetText(fmt::format("{}/{}", claimed, tasks.size()));
    // The final reward is tested first, since all tasks stay claimed after it is taken. A chapter
    // without tasks has 0 of 0 claimed and counts as ready.
    SetPage("chapterBTN_state", _info->IsFinalRewardTaken()                       ? "done"
                                : claimed == static_cast<ptrdiff_t>(tasks.size()) ? "ready"
                                                                                  : "going");
    ShowRewards(GRewardList, RewardsOf(*_info));
    SkeinTools::SetGListData<PanelGrowthActivityItem>(GItemList, tasks, [this](auto& row, const auto& task, int32_t) {
        row.SetData(task, [this] { ClaimTasks(); });
    });
    if (IsAnother()) GItemList->ScrollTo(0);
}

void PanelGrowthActivity::ClaimTasks()
{
    // Reported before Claim, while the tasks about to be claimed can still be told by their
    // Finished state.
    for (const auto& task : _info->tasks)
        if (task->_state == DeadlineMissionInfo::State::Finished) Monitor::FinishedGrowthActivityTask(task->_taskId);
    Claim(_info->tasks);
}

void PanelGrowthActivity::OnOnReceiveClick(ui::Event&)
{
    Ask<LobbyRoleActivityGetStageRewardReq, LobbyRoleActivityStageRewardRep>(
        this, {.activityId = _info->activityId}, &PanelGrowthActivity::OnLobbyRoleActivityStageRewardRep);
}

void PanelGrowthActivity::OnLobbyRoleActivityStageRewardRep(const LobbyRoleActivityStageRewardRep::Data&)
{
    const auto chapter = _info; // the next one takes its place
    // Noted on the shared chapter itself, so whatever redraws from it sees the reward as taken.
    chapter->state = DeadlineActiveInfo::FinalRewardTaken;
    UIManager::Instance()->ShowGoodsResultShowDialog(RewardsOf(*chapter));
    GameUtils::SynPlayerGem();
    Monitor::FinishedGrowthActivity(chapter->activityId);
    // The events panel may be gone when the reply arrives, so its instance is checked.
    if (const auto events = PanelEvents::Instance()) events->ShowNextChapter(*chapter);
    ActiviteButtonManager::Instance()->RefreshView();
    TryUpdateView();
}
