/*
 * Declares the sale dialog for one bag item. InitPanel takes the item and a callback, which gets
 * the money from the lobby's reply just before the dialog closes.
 */
#pragma once

#include "client/ui/goods/GoodsOperateBase.h"
#include "protocol/messages/lobby/officer_bag.h"
#include "toolkit/widgets/Text.h"

// How many of an item the player sells, and for how much.
class PanelBagSale : public GoodsOperateBase {
public:
    Ref<ui::Text> NameText, TotalPrice;
    void OnMaxClick(ui::Event& event);
    void OnSaleClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    using Sold = std::function<void(int32_t money)>;
    void InitPanel(const OfficerBagBean& item, Sold sold);

protected:
    void OnNumberChanged() override;

private:
    void OnLobbySoldGoodsRep(const LobbySoldGoodsRep::Data& reply);

    // Owned count, which OnMaxClick writes into the input.
    int32_t _itemNum = 0;
    Sold _confirmCallback;
};
