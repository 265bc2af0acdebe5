#pragma once

#include "client/names.h"
#include "config/tables/Lists.h"
#include "protocol/messages/lobby/role_activity.h"

#include <string>
#include <vector>

namespace qv {
struct ActivityTask;
}

// A task of an activity, with what it brings.
struct DeadlineMissionInfo {
    enum class State {
        NotFinished,
        Finished, // its reward can be claimed
        GetRewarded,
        GetActivityPassFreeReward, // the reward for all was taken,
        GetActivityPassPayReward   // or the one for those who paid
    };

    DeadlineMissionInfo(const TaskData& task, int32_t activityId, int32_t sortId);

    int32_t _taskId = 0;
    State _state = State::NotFinished;
    int32_t _progress = 0;
    int32_t _activeId = 0;
    int32_t _sortId = 0;
    int32_t _rewardNum = 0;
    int32_t _getRewardCount = 0; // with the last claim
    int32_t _exchange = 0;
    const ActivityTask* active_task = nullptr;
    std::vector<config::GoodsCount> rewards, payRewards;

    bool IsExchange() const; // what it takes is goods
    std::string GetStrRewards() const;
    std::string GetProgressContent() const;
    std::string GetProgressTask() const; // 3/5
    std::string GetProgress() const;     // Win battles  (3/5)
    float GetMissionBarValue() const;
    int32_t GetTarget() const;
};
