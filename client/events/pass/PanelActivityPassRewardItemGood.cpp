/*
 * Shows one reward of a pass level as goods with a count, under a mark for its claim state.
 */
#include "client/events/pass/PanelActivityPassRewardItemGood.h"

#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"

PANEL(PanelActivityPassRewardItemGood, nodes(Goods), controllers(get));

void PanelActivityPassRewardItemGood::SetData(int32_t goodId, int32_t goodNum, int32_t getState, bool showTip)
{
    _goodId = goodId;
    _goodNum = goodNum;
    _getState = getState;
    needShowTip = showTip;
    SkeinPanel::SetData();
}

void PanelActivityPassRewardItemGood::UpdateView()
{
    // The number is the page: 0 for not yet, 1 for claimed, 2 for claimable, as in
    // PanelActivityPassRewardItem::Get.
    SetPage("get", _getState);
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(Goods)->SetData(_goodId, _goodNum, needShowTip);
}
