#pragma once

#include "client/events/DeadlineActiveInfo.h"
#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Text.h"

enum class DeadlineMissionMsgType;

// Base of the pages that show an activity. They are drawn anew whenever something of the activities has changed.
//
//     void PanelGrowthActivity::UpdateView()
//     {
//         GTitle->SetText(_info->GetTabTitle());
//         ShowTime(TimeLabel);
//     }
class ActivityPage : public SkeinPanel, public OpensWith<Shared<DeadlineActiveInfo>> {
public:
    // None when the activity has just ended: then the page stays as it is.
    void SetData(Shared<DeadlineActiveInfo> info) override;

protected:
    void OnCreate() override;

    // True once for each activity that the player comes to: what he reads begins at its top.
    bool IsAnother();
    // How long it is until the tasks begin, until they end, and then until the last reward is gone; or that it is there
    // for ever. The page is drawn anew when one of these moments has come.
    void ShowTime(const Ref<ui::Text>& text);
    // For pages without a list of tasks: how long it is there.
    void ShowEnd(const Ref<ui::Text>& text);
    // Takes the rewards of these tasks, all at once.
    void Claim(const std::vector<Shared<DeadlineMissionInfo>>& tasks);

    Shared<DeadlineActiveInfo> _info;

private:
    void OnDeadlineMissionUpdate(DeadlineMissionMsgType type, int32_t activityId);

    int32_t _shownActivity = 0;
};
