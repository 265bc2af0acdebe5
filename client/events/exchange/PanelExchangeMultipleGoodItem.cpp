/*
 * Keeps one needed goods id with the held and needed counts, then draws them as text such as 3/5
 * and a page telling whether they suffice.
 */
#include "client/events/exchange/PanelExchangeMultipleGoodItem.h"

#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"

PANEL(PanelExchangeMultipleGoodItem, nodes(GGoodsLoader, GProcessNumText), controllers(Number_Color));

void PanelExchangeMultipleGoodItem::SetData(int32_t id, int32_t curNum, int32_t needNum)
{
    _id = id;
    _curNum = curNum;
    _needNum = needNum;
    SkeinPanel::SetData();
}

void PanelExchangeMultipleGoodItem::UpdateView()
{
    // Equal counts suffice: 5/5 gives true.
    SetPage("Number_Color", _curNum >= _needNum);
    GProcessNumText->SetText(std::to_string(_curNum) + "/" + std::to_string(_needNum));
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(GGoodsLoader)->SetData(_id, 0);
}
