/*
 * Fills a list with one goods icon for each reward; counts from tables are first turned into
 * ShowInfo, so both forms share the same drawing.
 */
#include "client/ui/RewardIcons.h"

#include "client/ui/PanelPartGoods.h"
#include "client/ui/SkeinTools.h"

void ShowRewards(Ref<ui::List> list, const std::vector<ShowInfo>& rewards)
{
    SkeinTools::SetGListData<PanelPartGoods>(list, rewards,
                                             [](auto& icon, const ShowInfo& reward, int32_t) { icon.SetData(reward); });
}

void ShowRewards(Ref<ui::List> list, const std::vector<config::GoodsCount>& rewards)
{
    ShowRewards(list, ToRewards(rewards));
}
