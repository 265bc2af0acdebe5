/*
 * Shows one reward, goods and count, and turns to the page of "get" with the number it is given;
 * the ranking row casts that number from its Prize, so enum and pages must keep the same order.
 */
#include "client/events/ranking/PanelRankActiveRewardItem.h"

#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"

PANEL(PanelRankActiveRewardItem, nodes(Goods), controllers(get));

void PanelRankActiveRewardItem::SetData(int32_t goodId, int32_t num, int32_t state)
{
    _goodId = goodId;
    _goodNum = num;
    _getState = state;
    SkeinPanel::SetData();
}

void PanelRankActiveRewardItem::UpdateView()
{
    SetPage("get", _getState);
    if (const auto goods = SkeinManager::CreateGLoaderObject<PanelPartGoods>(Goods)) goods->SetData(_goodId, _goodNum);
}
