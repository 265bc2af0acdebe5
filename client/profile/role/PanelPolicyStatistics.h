#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/role.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

// Which policies a role uses most.
class PanelPolicyStatistics : public SkeinPanel {
public:
    Ref<ui::List> PolicyList;
    Ref<ui::Text> TotalUsedText, TotalPointsText;
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(const PolicyInfoBean& policyInfo);
};

// One of them with its share of all uses.
class PanelPolicyStatisticsItem : public SkeinPanel {
public:
    Ref<ui::ProgressBar> ProcessSlider;
    Ref<ui::Text> ProcessText, ValueText, NameText;

    void SetData(int32_t policy, int32_t uses, int32_t allUses);
};
