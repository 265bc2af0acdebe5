/*
 * Fills an activity's page: title, background, time and a list with a row for each chain of tasks.
 * SetData scrolls to the top and passes the activity to the base; UpdateView draws the frame and
 * lets FreshTasks choose the rows. The rows share a claim that covers all the tasks shown.
 */
#include "client/events/missions/PanelDeadlineMission.h"

#include "client/events/DeadlineMissionManager.h"
#include "client/events/missions/PanelDeadlineMissionItem.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/activity.h"

#include <algorithm>

PANEL(PanelDeadlineMission, nodes(TimeLabel, TitleIcon, ItemList, GDescBtn, BgIcon), clicks(), controllers(Type));

void PanelDeadlineMission::SetData(Shared<DeadlineActiveInfo> info)
{
    // Done here and not in UpdateView, so a mere redraw doesn't itself move the list.
    ItemList->GetScroll()->ScrollToTop();
    ActivityPage::SetData(std::move(info));
}

void PanelDeadlineMission::UpdateView()
{
    DeadlineMissionManager::CurActivityId = _info->activityId;
    if (!_info->tasks.empty()) SetPage("Type", _info->tasks.front()->IsExchange() ? "exchange" : "tasks");
    TitleIcon->Fill({_info->GetTitle()});
    GDescBtn->SetTooltip(_info->GetContent());
    ShowIcon(BgIcon, _info->active_info ? _info->active_info->bg() : "");
    ShowTime(TimeLabel);
    FreshTasks();
}

// Of tasks that follow each other one shows: the first that isn't claimed, else the last.
static Shared<DeadlineMissionInfo> GetCurShowTask(const DeadlineActiveInfo& activity, Shared<DeadlineMissionInfo> task)
{
    // The bound ends the walk even if the links form a circle. If 11 leads to 12 and 12 to 13, and
    // just 11 is claimed, 12 shows; with all claimed, 13 does. A link to a task that isn't in the
    // activity stops at the current one.
    for (size_t links = 0; links < activity.tasks.size(); links++) {
        if (task->_state != DeadlineMissionInfo::State::GetRewarded || task->active_task->nextTaskId <= 0) break;
        const auto next = std::ranges::find(activity.tasks, task->active_task->nextTaskId,
                                            [](const auto& each) { return each->_taskId; });
        if (next == activity.tasks.end() || !(*next)->active_task) break;
        task = *next;
    }
    return task;
}

void PanelDeadlineMission::FreshTasks()
{
    std::vector<Shared<DeadlineMissionInfo>> shown;
    // Chains start at tasks without a predecessor; later links appear through GetCurShowTask,
    // which needs the config row checked here.
    for (const auto& task : _info->tasks)
        if (task->active_task && task->active_task->preTaskId <= 0) shown.push_back(GetCurShowTask(*_info, task));
    SkeinTools::SetGListData<PanelDeadlineMissionItem>(ItemList, shown, [&](auto& row, const auto& task, int32_t) {
        // Captures the list by value, since the row keeps the callback after this method has
        // returned.
        row.SetData(task, _info, [this, shown] { Claim(shown); });
    });
}
