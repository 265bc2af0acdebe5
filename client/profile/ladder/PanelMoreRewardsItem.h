/*
 * One row of the rewards dialog, with a nested list for the tier's icons.
 */
#pragma once

#include "client/profile/ladder/RankRewardItem.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

class PanelMoreRewardsItem : public SkeinPanel {
public:
    Ref<ui::List> GItemList;
    Ref<ui::Text> GTitleText;

    void SetData(const RankRewardItem& info);

protected:
    void UpdateView() override;

private:
    /* Held by value, apart from the dialog's own vector. */
    RankRewardItem _info;
};
