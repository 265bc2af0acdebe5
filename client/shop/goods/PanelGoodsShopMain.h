#pragma once

#include "client/shop/goods/PanelGoodsShopItem.h"
#include "toolkit/widgets/List.h"

// Sells goods for what the role has in the lobby. A page of the shop for each kind of goods.
class PanelGoodsShopMain : public ShopItemView {
public:
    Ref<ui::List> GItemList;
    Ref<ui::Text> GNameText;
    Ref<ui::RichText> GDescText;
    void OnBuyClick(ui::Event& event);

protected:
    // Asks for the list each time it is shown.
    void OnEnable() override;
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;
    // One of LobbyShopListReq's.
    virtual int32_t ShopType() const { return 1; }
    // What the player has to pay with.
    virtual int32_t BalanceFor(const ShopItemBean& item) const;

private:
    void OnLobbyShopListRep(const LobbyShopListRep::Data& reply);
    int64_t EndOf(const ShopItemBean& item) const { return _listedAt + int64_t{item.remainTime} * 1000; }

    void ClickItemCallback(int32_t itemId);
    void RefreshRightPart();
    Shared<ShopItemBean> Selected() const;

    void CallBack_BuyGoods(const ShopItemBean& item, int32_t count);
    void OnLobbyPurchaseItemRep(const ShopItemBean& item, int32_t count, const LobbyPurchaseItemRep::Data& reply);

    std::vector<Shared<ShopItemBean>> _shopItemDataList;
    int64_t _listedAt = 0; // server time
    Map<int32_t, float> _goodsMap;
    std::vector<Ref<PanelGoodsShopItem>> _csItemList;
    int32_t _selectedItem = 0; // its id
};
