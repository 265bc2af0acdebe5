/*
 * Shows one ware with its name and count, and runs the caller's callback if the player confirms.
 * Closing by the other button drops the purchase.
 */
#include "client/battle/market/PanelExchangeDialog.h"

#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"

PANEL(PanelExchangeDialog, nodes(GTargetGoodLoader, GNameText), clicks(OnBuyClick, OnCloseClick));

void PanelExchangeDialog::SetData(std::function<void()> buy, const TradingMarketWare& info)
{
    _onConfirmCallback = std::move(buy);
    _info = info;
    SkeinPanel::SetData();
}

void PanelExchangeDialog::UpdateView()
{
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(GTargetGoodLoader)->SetData(_info.goodsId, _info.goodsNumber);
    const Goods* goods = GoodsManager::GetGoods(_info.goodsId);
    GNameText->SetText(goods ? goods->name() : "");
}

void PanelExchangeDialog::OnBuyClick(ui::Event&)
{
    // Taken out of the member first, so that it can still run after Close, whatever closing does
    // to the dialog.
    const auto buy = std::move(_onConfirmCallback);
    Close();
    if (buy) buy();
}
