#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/battlefield.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// How a battle is won and rewarded, and what the player would get if it ended now.
class PanelSituationDialog : public SkeinPanel {
public:
    Ref<ui::List> GRewardsList;
    Ref<ui::Text> GRulesText;
    void OnCloseClick(ui::Event& event);

    // The battlefield's memberType.
    void SetData(int32_t type);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnCheckMyFutureIncome(const CheckMyFutureIncomeRep::Data& reply);

    int32_t _type = 0;
};
