/*
 * Sells a chosen number of pieces of one bag item. GoodsOperateBase does the number picking, and
 * each change comes back through OnNumberChanged, which reprices the sale. The base InitPanel runs
 * before _goodsConfig is read for the name and the price.
 */
#include "client/officers/bag/PanelBagSale.h"

#include "client/ui/goods/ShowInfo.h"
#include "client/ui/waiting/Ask.h"
#include "config/GoodType.h"
#include "config/tables/goods.h"

PANEL(PanelBagSale, nodes(GoodIconLoader, InputText, NameText, TotalPrice),
      clicks(OnSubtractionClick, OnAddClick, OnMaxClick, OnSaleClick, OnCloseClick));

void PanelBagSale::InitPanel(const OfficerBagBean& item, Sold sold)
{
    _itemNum = item.itemNum;
    _confirmCallback = std::move(sold);
    GoodsOperateBase::InitPanel(item.itemId, item.itemNum, 1, item.itemNum, false);
    NameText->SetText(_goodsConfig->name());
    OnNumberChanged();
}

void PanelBagSale::OnNumberChanged()
{
    // Widened before multiplying: 50,000 pieces at a price of 100,000 make 5,000,000,000, which
    // int32_t can't hold.
    TotalPrice->SetText(std::to_string(int64_t{OperateNum()} * _goodsConfig->price));
}

// All of them, also of a skin's parts.
void PanelBagSale::OnMaxClick(ui::Event&)
{
    InputText->SetText(std::to_string(_itemNum));
    OnNumberChanged();
}

void PanelBagSale::OnSaleClick(ui::Event&)
{
    Ask<LobbySoldGoodsReq, LobbySoldGoodsRep>(this, {.goodId = _goodsConfig->id, .goodNum = OperateNum()},
                                              &PanelBagSale::OnLobbySoldGoodsRep);
}

void PanelBagSale::OnLobbySoldGoodsRep(const LobbySoldGoodsRep::Data& reply)
{
    // The gold shown and passed on is the lobby's figure, not the total worked out in this panel.
    UIManager::Instance()->ShowGoodsResultShowDialog({{.id = GT_GOLD, .num = reply.money}});
    _confirmCallback(reply.money);
    Close();
}
