/*
 * Spreads the owned pieces of one item over several goods and asks the lobby for the exchange. A
 * row reports a changed number to OnChange, which sums all rows, sets each row's new limit and
 * switches the confirm button. The reply goes to the caller's callback first and then fills the
 * result dialog.
 */
#include "client/officers/bag/PanelBagSelectedExchange.h"

#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelGoodsResultShowDialog.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "config/tables/goods.h"
#include "toolkit/design/Format.h"

PANEL(PanelBagSelectedExchange, nodes(SelectedItemList, DescRichText, ProcessRichText, ConfirmBtn),
      clicks(OnConfirmClick, OnCloseClick));

void PanelBagSelectedExchange::InitPanel(const OfficerBagBean& item, Exchanged exchanged)
{
    _goodId = item.itemId;
    _goodNum = item.itemNum;
    _callback = std::move(exchanged);
    DescRichText->Fill({_goodNum});
    const Goods* goods = GoodsManager::GetGoods(_goodId);
    // An item without a goods row gives no options, so the sum stays 0 and the confirm button
    // stays off.
    const auto options = goods ? config::ReadGoods(goods->vVals(), '|', ';') : std::vector<config::GoodsCount>();
    SkeinTools::SetGListData<PanelBagSelectedExchangeItem>(
        SelectedItemList, options, [this](auto& row, const auto& option, int32_t) {
            row.InitPanel(option.goodsId, option.count, [this] { OnChange(); });
            _csSelectedItemList.push_back(Ref(&row));
        });
    // The rows are set up with 0 as their limit, so this first pass gives them room: with 10 owned
    // and nothing chosen, each may go up to 10.
    OnChange();
}

int32_t PanelBagSelectedExchange::MaxGoodsNum() const
{
    int32_t sum = 0;
    for (const auto& row : _csSelectedItemList)
        sum += row->Number();
    return sum;
}

void PanelBagSelectedExchange::OnChange()
{
    const int32_t chosen = MaxGoodsNum();
    // A row may keep what it has and take all that is still free. With 10 owned and rows at 3 and
    // 2, chosen is 5 and the limits become 8 and 7, so a step in either row can't push the sum
    // past 10.
    for (const auto& row : _csSelectedItemList)
        row->SetMaximum(row->Number() + _goodNum - chosen);
    ProcessRichText->Fill({chosen, _goodNum});
    ConfirmBtn->SetEnabled(chosen > 0);
}

void PanelBagSelectedExchange::OnConfirmClick(ui::Event&)
{
    LobbySelectExchangeGoodsReq::Data request{.goodId = _goodId, .goodNum = MaxGoodsNum()};
    // Rows at 0 are not sent. Adding instead of assigning merges two rows for the same goods, 2
    // and 3 into 5, so the map still sums up to goodNum.
    for (const auto& row : _csSelectedItemList)
        if (row->Number() > 0) request.goods[row->GoodsId()] += row->Number();
    Ask<LobbySelectExchangeGoodsReq, LobbySelectExchangeGoodsRep>(
        this, request, &PanelBagSelectedExchange::OnLobbySelectExchangeGoodsRep);
}

void PanelBagSelectedExchange::OnLobbySelectExchangeGoodsRep(const LobbySelectExchangeGoodsRep::Data& reply)
{
    _callback(reply);
    UIManager::Instance()->AddPopupPanel<PanelGoodsResultShowDialog>()->SetData({.goodId = reply.goodId,
                                                                                 .money = reply.money,
                                                                                 .diamond = reply.diamond,
                                                                                 .exp = reply.exp,
                                                                                 .goods = reply.goods,
                                                                                 .officers = reply.officers,
                                                                                 .policy = reply.policy});
    Close();
}
