#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/globallist_build.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

struct PickInfo;

// The work on one of a centre's buildings: how long it takes, what it costs to end it at once, and how to give it up.
class PanelAffarisBuildQueueItem : public SkeinPanel {
public:
    Ref<ui::Loader> Icon;
    Ref<ui::ProgressBar> Mask;
    Ref<ui::Text> Time, State, Cost;
    void OnCancelClick(ui::Event& event);
    void OnQuickClick(ui::Event& event);

    // Without a building nothing is being done.
    void SetData(const Shared<CurrBuildInfo>& building, int32_t specialRule);

protected:
    void UpdateView() override;

private:
    std::string ShowTime(int64_t secondsLeft);
    PickInfo Picked() const;

    Shared<CurrBuildInfo> _info;
    int32_t _ruleId = -1;
};
