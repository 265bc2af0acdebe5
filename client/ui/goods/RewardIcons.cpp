/*
 * Fills a list with one PanelPartGoods for each reward. Goods with counts are first turned into
 * ShowInfo and then go the same way.
 */
#include "client/ui/goods/RewardIcons.h"

#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinTools.h"

void ShowRewards(Ref<ui::List> list, const std::vector<ShowInfo>& rewards)
{
    SkeinTools::SetGListData<PanelPartGoods>(list, rewards,
                                             [](auto& icon, const ShowInfo& reward, int32_t) { icon.SetData(reward); });
}

// Tables and servers may name goods that this client doesn't know.
void ShowRewards(Ref<ui::List> list, const std::vector<config::GoodsCount>& rewards)
{
    std::vector<ShowInfo> known = ToRewards(rewards);
    // Erased from the copy before the list is filled, so an unknown id gets no icon at all.
    std::erase_if(known, [](const ShowInfo& reward) { return !GoodsManager::GetGoods(reward.id); });
    ShowRewards(list, known);
}
