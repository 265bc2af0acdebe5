#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

namespace qv {
struct ActivityTask;
struct TaskData;
}

// A reward on the way, and the stretch that leads to it.
class PanelBattleMeritRewardNodeItem : public SkeinPanel {
public:
    Ref<ui::Loader> GRewardLoader;
    Ref<ui::ProgressBar> GProgressValue;
    Ref<ui::Text> GMeritValueText;
    void OnRewardClick(ui::Event& event);

    enum TaskState { Reached = 1, Claimed = 2 }; // TaskData.state
    struct Node {
        Shared<TaskData> task;
        const ActivityTask* row;
        int32_t from = 0; // merit of the reward before it
    };
    // `claim` takes all rewards that are reached.
    void SetData(const Node& node, int32_t curMeritValue, std::function<void()> claim);

protected:
    void UpdateView() override;

private:
    Node _node{};
    int32_t _curMeritValue = 0;
    std::function<void()> _rewardClickCallback;
};
