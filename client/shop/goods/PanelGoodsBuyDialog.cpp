/*
 * Lets the player pick how many of a ware to buy and hands that number to the caller. SetData
 * works out the most that can be bought, and OnNumberChanged writes the total for the present
 * number.
 */
#include "client/shop/goods/PanelGoodsBuyDialog.h"

#include "client/shop/goods/ShopItemView.h"

#include <algorithm>
#include <limits>

PANEL(PanelGoodsBuyDialog, nodes(GoodIconLoader, InputText, GTotalPriceText, GNameText, GConsumeIconLoader),
      clicks(OnSubtractionClick, OnAddClick, OnMaxClick, OnSaleClick, OnCloseClick),
      controllers(consumeType, enoughDiamond));

void PanelGoodsBuyDialog::SetData(std::function<void(int32_t)> buy, const ShopItemBean& item, int32_t balance)
{
    _callback = std::move(buy);
    _price = ShopItemView::PriceOf(item);
    const int32_t limit = ShopItemView::LeftOf(item).value_or(std::numeric_limits<int32_t>::max());
    const bool isOver = item.isLimitTime == 1 && item.remainTime < 1;
    // A price below 1 gives 0 and never reaches the division. Otherwise stock and purse both
    // limit: 5 left, balance 700 and price 200 give min(5, 3) = 3.
    _itemCount = _price < 1 || isOver ? 0 : std::min(limit, balance / _price);
    InitPanel(item.goodsId, 0, 1, _itemCount, false);
    GNameText->SetText(item.name());
    ShopItemView::ShowCurrency(Panel, GConsumeIconLoader, item);
    OnNumberChanged();
}

void PanelGoodsBuyDialog::OnNumberChanged()
{
    GTotalPriceText->SetText(std::to_string(int64_t{OperateNum()} * _price));
    SetPage("enoughDiamond", _itemCount < 1 ? "lacking" : "enough");
}

void PanelGoodsBuyDialog::OnSaleClick(ui::Event&)
{
    const int32_t count = OperateNum();
    // Taken out before Close, so that the call does not read a closed dialog.
    const auto buy = std::move(_callback);
    Close();
    buy(count);
}
