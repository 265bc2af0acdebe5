#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/nuclearcity.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// Somebody who has given goods for the bomb.
class PanelNuclearDonateRankingItem : public SkeinPanel {
public:
    Ref<ui::Text> GRankingValueText, GRoleNameText, GGgangNameText, GPercentText;
    Ref<ui::Loader> GRoleIcon;

    // The rank counts from 1.
    void SetData(int32_t rank, const DonateRankingBean& bean, int64_t total);
};
