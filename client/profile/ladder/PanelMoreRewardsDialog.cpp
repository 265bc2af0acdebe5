/*
 * Keeps the reward tiers it is given and shows one item for each, in the order in which the caller
 * passed them.
 */
#include "client/profile/ladder/PanelMoreRewardsDialog.h"

#include "client/profile/ladder/PanelMoreRewardsItem.h"
#include "client/ui/panels/SkeinTools.h"

PANEL(PanelMoreRewardsDialog, nodes(GItemList), clicks(OnCloseClick));

void PanelMoreRewardsDialog::SetData(std::vector<RankRewardItem> rewards)
{
    _rewards = std::move(rewards);
    SkeinPanel::SetData();
}

void PanelMoreRewardsDialog::UpdateView()
{
    SkeinTools::SetGListData<PanelMoreRewardsItem>(
        GItemList, _rewards, [](auto& item, const RankRewardItem& tier, int32_t) { item.SetData(tier); });
}
