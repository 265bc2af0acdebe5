#include "client/battle/construction/PanelConsumeItem.h"

#include "client/ui/GoodsManager.h"
#include "client/ui/SkeinManager.h"
#include "config/tables/goods.h"

PANEL(PanelConsumeItem, nodes(IconLoader, ConsumeText), controllers(Icon_State, Num_ColorChange));

void PanelConsumeItem::InitData(int32_t goodsId, const std::string& consume, bool isEnough)
{
    const qv::Goods* goods = goodsId > 0 ? GoodsManager::GetGoods(goodsId) : nullptr;
    if (goods) IconLoader->SetUrl(SkeinManager::GetLocalUrl("基础包", goods->icon()));
    Panel->GetController("Icon_State")->SetSelectedIndex(goodsId > 0);
    Panel->GetController("Num_ColorChange")->SetSelectedIndex(!isEnough);
    ConsumeText->SetText(consume);
}
