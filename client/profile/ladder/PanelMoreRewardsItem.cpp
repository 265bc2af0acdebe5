/*
 * Draws one reward tier: its title, worked out by the tier itself, above its reward icons.
 */
#include "client/profile/ladder/PanelMoreRewardsItem.h"

#include "client/ui/goods/RewardIcons.h"

PANEL(PanelMoreRewardsItem, nodes(GItemList, GTitleText));

void PanelMoreRewardsItem::SetData(const RankRewardItem& info)
{
    _info = info;
    SkeinPanel::SetData();
}

void PanelMoreRewardsItem::UpdateView()
{
    GTitleText->SetText(_info.GetTitle());
    ShowRewards(GItemList, _info._rewards);
}
