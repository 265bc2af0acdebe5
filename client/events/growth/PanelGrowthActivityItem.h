/*
 * Shows one task of a chapter and passes a click on its button to the owner, which does the
 * claiming.
 */
#pragma once

#include "client/events/DeadlineMissionInfo.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// A task of a chapter.
class PanelGrowthActivityItem : public SkeinPanel {
public:
    Ref<ui::Text> GMissionTitleText, GProgress;
    Ref<ui::List> GRewardList;
    void OnReceiveClick(ui::Event&) { _receiveClickCallback(); }

    void SetData(Shared<DeadlineMissionInfo> missionInfo, std::function<void()> claim);

protected:
    void UpdateView() override;

private:
    Shared<DeadlineMissionInfo> _deadlineMissionInfo;
    // SetData must fill this before a click, as calling an empty std::function throws.
    std::function<void()> _receiveClickCallback;
};
