/*
 * Fills a list with one icon for each reward, handing back the old items first so that repeated
 * calls don't pile them up.
 */
#include "client/lobby/battles/RewardIcons.h"

#include "client/ui/PanelPartGoods.h"
#include "client/ui/SkeinManager.h"

void ShowRewards(Ref<ui::List> list, const std::vector<config::GoodsCount>& rewards)
{
    list->ReturnItems();
    for (const config::GoodsCount& reward : rewards)
        SkeinManager::GListAddItemFromPool<PanelPartGoods>(list)->SetData(reward.goodsId, reward.count);
}
