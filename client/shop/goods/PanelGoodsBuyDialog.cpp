#include "client/shop/goods/PanelGoodsBuyDialog.h"

#include "client/core/texts/Localization.h"
#include "client/shop/goods/ShopItemView.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/goods.h"

#include <algorithm>
#include <limits>

PANEL(PanelGoodsBuyDialog, nodes(GoodIconLoader, InputText, GTotalPriceText, GNameText, GOwnedText, GConsumeIconLoader),
      clicks(OnSubtractionClick, OnAddClick, OnMaxClick, OnSaleClick, OnCloseClick),
      controllers(consumeType, enoughDiamond, Owned));

void PanelGoodsBuyDialog::SetData(std::function<void(int32_t)> buy, const ShopItemBean& item, int32_t balance)
{
    _callback = std::move(buy);
    _balance = balance;
    _price = ShopItemView::PriceOf(item);
    const int32_t limit = ShopItemView::LeftOf(item).value_or(std::numeric_limits<int32_t>::max());
    const bool isOver = item.isLimitTime == 1 && item.remainTime < 1;
    _itemCount = _price < 1 || isOver ? 0 : std::min(limit, balance / _price);
    InitPanel(item.goodsId, 0, 1, _itemCount, false);
    const Goods* currency = GoodsManager::GetGoods(ShopItemView::CurrencyOf(item));
    _currency = currency ? currency->name() : "";
    GNameText->SetText(item.name());
    ShopItemView::ShowCurrency(Panel, GConsumeIconLoader, item);
    OnNumberChanged();
    AskQuietly<LobbyBagListReq, LobbyBagListRep>(this, {}, &PanelGoodsBuyDialog::ShowOwned);
}

void PanelGoodsBuyDialog::ShowOwned(const LobbyBagListRep::Data& bag)
{
    const auto owned = std::ranges::find(bag.itemList, _goodsConfig ? _goodsConfig->id : 0, &OfficerBagBean::itemId);
    SetPage("Owned", owned != bag.itemList.end());
    if (owned != bag.itemList.end()) GOwnedText->SetText(std::to_string((*owned)->itemNum));
}

void PanelGoodsBuyDialog::OnNumberChanged()
{
    GTotalPriceText->SetText(std::to_string(int64_t{OperateNum()} * _price));
    SetPage("enoughDiamond", _itemCount < 1 ? "lacking" : OperateNum() < 1 ? "none" : "enough");
}

// All that the player has is not spent by two taps.
void PanelGoodsBuyDialog::OnSaleClick(ui::Event&)
{
    const int32_t count = OperateNum();
    if (count < 1 || count > _itemCount) return;
    const bool isPurse = count > 1 && count == _balance / _price;
    if (!isPurse) return Buy(count);
    Confirm(this, "WARNING", Localization::Rich("SHOP_BUY_ALL", {_currency, int64_t{count} * _price}),
            [this, count] { Buy(count); });
}

void PanelGoodsBuyDialog::Buy(int32_t count)
{
    const auto buy = std::move(_callback);
    Close();
    buy(count);
}
