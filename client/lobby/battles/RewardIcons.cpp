#include "client/lobby/battles/RewardIcons.h"

#include "client/core/ResourceLoader.h"
#include "client/ui/SkeinManager.h"
#include "config/tables/goods.h"

void ShowRewards(Ref<ui::List> list, const std::vector<config::GoodsCount>& rewards)
{
    list->ReturnItems();
    for (const config::GoodsCount& reward : rewards) {
        const Ref<ui::Component> item = list->AddItem();
        const Goods* goods = ResourceLoader::GetConfig<TGoods>().Get(reward.goodsId);
        item->SetText(std::to_string(reward.count));
        item->SetIcon(goods ? SkeinManager::GetLocalUrl(SkeinManager::Icons, goods->icon()) : "");
    }
}
