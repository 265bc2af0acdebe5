/*
 * Shows one item that can raise a shield and passes a click on to the window that holds it.
 * Whether the item is used or bought is decided there, by the count.
 */
#include "client/battle/cities/PanelCityProtectItem.h"

#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/goods.h"

PANEL(PanelCityProtectItem, nodes(GIconLoader, GNameText, GDescText), clicks(OnBuyAndUseClick),
      controllers(IsPay, IsAvailable));

void PanelCityProtectItem::SetData(const ProtectItemInfo& info, bool isInCD, std::function<void()> use)
{
    _buyCallback = std::move(use);
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(GIconLoader)->SetData(info.goodsId, info.num);
    // An unknown id leaves both texts as they were.
    if (const Goods* goods = GoodsManager::GetGoods(info.goodsId)) {
        GNameText->SetText(goods->name());
        GDescText->SetText(goods->description());
    }
    // Page 1 with none in stock; with 3 in stock it is page 0.
    SetPage("IsPay", info.num < 1);
    SetPage("IsAvailable", !isInCD);
}

// The window may close and take this with it.
void PanelCityProtectItem::OnBuyAndUseClick(ui::Event&)
{
    // Runs a local copy, which stays alive even if _buyCallback is destroyed during the call.
    if (const auto use = _buyCallback) use();
}
