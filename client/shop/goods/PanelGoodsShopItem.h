#pragma once

#include "client/shop/goods/ShopItemView.h"
#include "toolkit/widgets/RichText.h"

// A ware in the list of a shop.
class PanelGoodsShopItem : public ShopItemView {
public:
    Ref<ui::RichText> GNameText;
    Ref<ui::Text> GOriginalPriceText;

    // Its offer ends at `end`, if ever; then `over` is called.
    void SetData(Shared<ShopItemBean> item, int64_t end, std::function<void(int32_t itemId)> chosen,
                 std::function<void()> over);
    void RefreshSelected(bool isSelected) { SetPage("Selected", isSelected); }
    int32_t ItemId() const { return _shopItemBean->itemId; }

protected:
    void Start() override;
    void UpdateView() override;

private:
    Shared<ShopItemBean> _shopItemBean;
    int64_t _end = 0;
    std::function<void(int32_t)> _clickCallback;
    std::function<void()> _refreshActionCallback;
};
