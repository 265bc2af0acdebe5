/*
 * Shows one cost as an icon and a text that the caller has formatted. Add takes a row from the
 * pool and fills it at once.
 */
#include "client/battle/construction/PanelConsumeItem.h"

#include "client/ui/goods/GoodsManager.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/goods.h"

PANEL(PanelConsumeItem, nodes(IconLoader, ConsumeText), controllers(Icon_State, Num_ColorChange));

void PanelConsumeItem::InitData(int32_t goodsId, const std::string& consume, bool isEnough)
{
    // Only ids above 0 are looked up as goods; time, with 0, takes the other page of Icon_State.
    const qv::Goods* goods = goodsId > 0 ? GoodsManager::GetGoods(goodsId) : nullptr;
    if (goods) IconLoader->SetUrl(SkeinManager::GetLocalUrl("基础包", goods->icon()));
    SetPage("Icon_State", goodsId > 0);
    SetPage("Num_ColorChange", !isEnough);
    ConsumeText->SetText(consume);
}

void PanelConsumeItem::Add(const Ref<ui::List>& costs, int32_t goodsId, const std::string& consume, bool isEnough)
{
    SkeinManager::GListAddItemFromPool<PanelConsumeItem>(costs)->InitData(goodsId, consume, isEnough);
}
