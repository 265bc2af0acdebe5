#pragma once

#include "client/events/DeadlineActiveInfo.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// A task of the season, with its progress and what it brings.
class PanelSeasonMissionItem : public SkeinPanel {
public:
    Ref<ui::Text> Content;
    Ref<ui::Loader> Goods;
    void OnGetRewardClick(ui::Event& event);

    // `claim` takes the rewards of all tasks that are finished.
    void SetData(Shared<DeadlineMissionInfo> info, const DeadlineActiveInfo& activity, std::function<void()> claim);

private:
    Shared<DeadlineMissionInfo> _info;
    std::function<void()> _receiveClickCallback;
};
