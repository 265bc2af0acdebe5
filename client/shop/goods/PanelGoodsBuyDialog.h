#pragma once

#include "client/ui/goods/GoodsOperateBase.h"
#include "protocol/messages/lobby/shop.h"
#include "toolkit/widgets/Text.h"

// How many of a ware the player buys.
class PanelGoodsBuyDialog : public GoodsOperateBase {
public:
    Ref<ui::Text> GTotalPriceText, GNameText;
    Ref<ui::Loader> GConsumeIconLoader;
    void OnSaleClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    // `balance` is what the player has to pay with.
    void SetData(std::function<void(int32_t count)> buy, const ShopItemBean& item, int32_t balance);

protected:
    void OnNumberChanged() override;

private:
    int32_t _price = 0;
    int32_t _itemCount = 0; // that can be bought
    std::function<void(int32_t)> _callback;
};
