#pragma once

#include "client/profile/ladder/RankRewardItem.h"
#include "client/ui/SkeinPanel.h"
#include "toolkit/List.h"
#include "toolkit/Text.h"

class PanelMoreRewardsItem : public SkeinPanel {
public:
    Ref<ui::List> GItemList;
    Ref<ui::Text> GTitleText;

    void SetData(const RankRewardItem& info);

protected:
    void UpdateView() override;

private:
    RankRewardItem _info;
};
