#pragma once

#include "client/profile/ladder/RankRewardItem.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"

// What all places of a ranking are rewarded with.
class PanelMoreRewardsDialog : public SkeinPanel {
public:
    Ref<ui::List> GItemList;
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(std::vector<RankRewardItem> rewards);

protected:
    void UpdateView() override;

private:
    std::vector<RankRewardItem> _rewards;
};
