/*
 * Shows one cost as an icon with an amount, or as a time. Two controllers switch the look: one for
 * goods or time, the other for a lack.
 */
#include "client/ui/goods/PanelConsumeItem.h"

#include "client/ui/Utility.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/goods.h"

PANEL(PanelConsumeItem, nodes(IconLoader, ConsumeText), controllers(Icon_State, Num_ColorChange));

void PanelConsumeItem::SetData(const ConsumeData& cost)
{
    // The time entry of GetCostListByCost has no goods, and GetGoods would log an error for it.
    const bool isTime = cost.GoodType < 1;
    const Goods* goods = isTime ? nullptr : GoodsManager::GetGoods(cost.GoodType);
    // Goods without a row leave the icon as it was, but the amount is still shown.
    if (goods) IconLoader->SetUrl(SkeinManager::GetLocalUrl("基础包", goods->icon()));
    SetPage("Icon_State", !isTime);
    SetPage("Num_ColorChange", cost.IsLacking());
    ConsumeText->SetText(isTime ? Utility::SecondsToTimeLeftString(cost.ConsumeCount)
                                : std::to_string(cost.ConsumeCount));
}
