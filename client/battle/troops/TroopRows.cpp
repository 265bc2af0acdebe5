/*
 * Builds the rows that tell what a troop costs, each an icon with its values, from the list's pool
 * of items.
 */
#include "client/battle/troops/TroopRows.h"

#include "client/ui/goods/GoodsManager.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/GoodType.h"
#include "config/tables/goods.h"

static void AddRow(const Ref<ui::List>& list, const std::string& icon, const PanelTroopsRowInfo::Values& values)
{
    SkeinManager::GListAddItemFromPool<PanelTroopsRowInfo>(list)->InitData(icon, values);
}

void AddGoodsRow(const Ref<ui::List>& list, int32_t id, const PanelTroopsRowInfo::Values& values)
{
    // Unknown goods still get their row, only without an icon name.
    const Goods* goods = GoodsManager::GetGoods(id);
    AddRow(list, goods ? goods->icon() : "", values);
}

void ShowTroopCost(const Ref<ui::List>& list, const TroopCostRows& cost)
{
    // The old rows go back first; otherwise showing another cost would append four more.
    list->ReturnItems();
    AddRow(list, "gTime", {.text = cost.time});
    AddGoodsRow(list, GT_MONEY, cost.money);
    AddGoodsRow(list, GT_PEOPLE, cost.people);
    AddRow(list, "icon_weapon", cost.materials);
}
