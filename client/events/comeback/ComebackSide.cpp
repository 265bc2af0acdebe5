/*
 * Chooses and shows the tasks of either side: GetTasks gathers those of one kind, CreateTaskList
 * makes the rows, and a claim from one row hands over the whole list.
 */
#include "client/events/comeback/ComebackSide.h"

#include "client/events/missions/PanelDeadlineMissionItem.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/activity.h"

void ComebackSide::SetData(Shared<DeadlineActiveInfo> info, Claim claimAll)
{
    _activeInfo = std::move(info);
    _claim = std::move(claimAll);
    SkeinPanel::SetData();
}

ComebackSide::Tasks ComebackSide::GetTasks(Kind kind, bool isOwn, const std::string& ids) const
{
    Tasks tasks = isOwn ? _activeInfo->tasks : Tasks();
    if (!isOwn)
        for (const int32_t id : config::ReadInts(ids, '|'))
            tasks.push_back(Share(DeadlineMissionInfo(TaskData{.taskId = id}, 0, 0)));
    // Tasks without a table row go too, so callers may read active_task unchecked.
    std::erase_if(tasks, [kind](const auto& task) { return !task->active_task || task->active_task->type != kind; });
    return tasks;
}

void ComebackSide::CreateTaskList(const Tasks& tasks)
{
    // Each row's callback copies the list, because the caller's own may be gone by the click.
    SkeinTools::SetGListData<PanelDeadlineMissionItem>(GTaskList, tasks, [&](auto& row, const auto& task, int32_t) {
        row.SetData(task, _activeInfo, [this, tasks] { _claim(tasks); });
    });
}
