#pragma once

#include "client/events/DeadlineActiveInfo.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// A task of an activity, with its progress and what it brings.
class PanelDeadlineMissionItem : public SkeinPanel {
public:
    Ref<ui::Text> ProgressTask, Content, ExchangeTextField;
    Ref<ui::List> RewardList;
    Ref<ui::Button> Reminder; // of the whole activity
    void OnGetRewardClick(ui::Event& event);
    void OnReminderClick(ui::Event& event);

    // `claim` takes the rewards, of this task and of whatever else is finished.
    void SetData(Shared<DeadlineMissionInfo> info, Shared<DeadlineActiveInfo> activeInfo, std::function<void()> claim);

protected:
    void UpdateView() override;

private:
    Shared<DeadlineMissionInfo> _info;
    Shared<DeadlineActiveInfo> _activeInfo;
    std::function<void()> _receiveClickCallback;
};
