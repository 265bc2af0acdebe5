/*
 * Shows one prize of the wheel with its goods and two marks. SetData keeps the values first
 * because UpdateView draws from these fields, and PlayRewardAni later shows the win on the same
 * item.
 */
#include "client/events/spin/PanelActivitySpinRewardItem.h"

#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"

PANEL(PanelActivitySpinRewardItem, nodes(GItemLoader), controllers(isClaimed, isGrandPrize, getReward_show),
      transitions(t0));

void PanelActivitySpinRewardItem::SetData(int32_t itemId, int32_t itemNum, bool isGrandPrize, bool isClaimed)
{
    _itemId = itemId;
    _itemNum = itemNum;
    _isGrandPrize = isGrandPrize;
    _isClaimed = isClaimed;
    SkeinPanel::SetData();
}

void PanelActivitySpinRewardItem::UpdateView()
{
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(GItemLoader)->SetData(_itemId, _itemNum);
    SetPage("isClaimed", _isClaimed);
    SetPage("isGrandPrize", _isGrandPrize);
    // Back to page 0, so that an item drawn again does not keep the win shown by PlayRewardAni.
    SetPage("getReward_show", 0);
}

double PanelActivitySpinRewardItem::PlayRewardAni()
{
    SetPage("getReward_show", 1);
    const auto shine = Panel->GetTransition("t0");
    shine->Play();
    // Does not wait for the end: the caller gets the length to time what follows.
    return shine->GetLength();
}
