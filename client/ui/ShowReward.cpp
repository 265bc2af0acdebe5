/*
 * Gives the old icons back first, then takes one from the pool for each known goods id, in the
 * reward's order.
 */
#include "client/ui/ShowReward.h"

#include "client/ui/GoodsManager.h"
#include "client/ui/PanelPartGoods.h"
#include "client/ui/SkeinManager.h"

void ShowReward(const Ref<ui::List>& list, const std::vector<config::GoodsCount>& reward)
{
    list->ReturnItems();
    for (const auto& [goodsId, count] : reward)
        if (GoodsManager::GetGoods(goodsId))
            SkeinManager::GListAddItemFromPool<PanelPartGoods>(list)->SetData(goodsId, count);
}
