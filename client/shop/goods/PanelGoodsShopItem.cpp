/*
 * Draws a ware in the list of a shop: Show fills in what all ware views share, and UpdateView adds
 * the name and the original price. A click reports the ware's id, and the end of a limited offer
 * calls the owner back.
 */
#include "client/shop/goods/PanelGoodsShopItem.h"

#include "client/core/texts/Localization.h"

PANEL(PanelGoodsShopItem,
      nodes(GNameText, GPriceText, GOriginalPriceText, GCountText, GTimeText, GIconLoader, GConsumeIconLoader),
      clicks(), controllers(Selected, sign, Discount, isShowNum, isShowTime, consumeType));

void PanelGoodsShopItem::SetData(Shared<ShopItemBean> item, int64_t end, std::function<void(int32_t)> chosen,
                                 std::function<void()> over)
{
    _shopItemBean = std::move(item);
    _end = end;
    _clickCallback = std::move(chosen);
    _refreshActionCallback = std::move(over);
    SkeinPanel::SetData();
}

void PanelGoodsShopItem::Start()
{
    Panel->onClick.Add(this, [this](ui::Event&) { _clickCallback(ItemId()); });
    SetStart();
}

void PanelGoodsShopItem::UpdateView()
{
    // The callback is copied and not moved, because the next UpdateView needs it again.
    Show(*_shopItemBean, "sign", _end, _refreshActionCallback);
    GNameText->SetText(Localization::Rich("ShopTextColor", {_shopItemBean->name()}));
    SetPage("Discount", _shopItemBean->isDiscount != 1);
    GOriginalPriceText->SetText(std::to_string(_shopItemBean->originalPrice));
}
