/*
 * Joins the lobby's state of one task with its table row and derives the texts, target and bar
 * value from both. Without a row it keeps the numbers from the lobby, while texts and rewards are
 * empty and the target is 0.
 */
#include "client/events/DeadlineMissionInfo.h"

#include "client/core/ConfigSets.h"
#include "client/session/missions/MissionTarget.h"
#include "config/tables/activity.h"

#include <fmt/format.h>

// The lobby's state number is cast directly, so the order of State has to match the protocol.
DeadlineMissionInfo::DeadlineMissionInfo(const TaskData& task, int32_t activityId, int32_t sortId)
    : _taskId(task.taskId), _state(static_cast<State>(task.state)), _progress(task.progress), _activeId(activityId),
      _sortId(sortId), _rewardNum(task.rewardNum), active_task(Config<TActivityTask>().Get(task.taskId))
{
    if (!active_task) return;
    if (IsExchange()) _exchange = task.exchangeCount;
    // A '|' parts the entries and a ',' the goods from their number: "101,2|205,1" is two of 101
    // and one of 205.
    rewards = config::ReadGoods(active_task->reward(), '|', ',');
    payRewards = config::ReadGoods(active_task->payReward(), '|', ',');
}

bool DeadlineMissionInfo::IsExchange() const
{
    constexpr int32_t GoodsForGoods = 216;
    return active_task && active_task->tTaskLogicId == GoodsForGoods;
}

std::string DeadlineMissionInfo::GetStrRewards() const
{
    return active_task ? active_task->reward() : std::string();
}

std::string DeadlineMissionInfo::GetProgressContent() const
{
    return active_task ? active_task->explain() : std::string();
}

std::string DeadlineMissionInfo::GetProgressTask() const
{
    // The progress isn't capped, so it can read 7/5.
    return active_task ? fmt::format("{}/{}", _progress, GetTarget()) : std::string();
}

std::string DeadlineMissionInfo::GetProgress() const
{
    return active_task ? fmt::format("{}  ({})", GetProgressContent(), GetProgressTask()) : std::string();
}

float DeadlineMissionInfo::GetMissionBarValue() const
{
    const int32_t target = GetTarget();
    // A target of 0 gives an empty bar instead of a division by zero. 3 of 5 gives 0.6, and
    // progress beyond the target gives more than 1.
    return target > 0 ? static_cast<float>(_progress) / static_cast<float>(target) : 0;
}

int32_t DeadlineMissionInfo::GetTarget() const
{
    if (!active_task) return 0;
    // The kind of the task goes along with the values of its row, since the target is worked out
    // by kind.
    return ExtMissionTarget::GetTargetNum(static_cast<MissionTargetType>(active_task->tTaskLogicId),
                                          active_task->tValue1, active_task->tValue2, active_task->newCount);
}
