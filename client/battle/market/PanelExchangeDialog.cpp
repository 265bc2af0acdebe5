#include "client/battle/market/PanelExchangeDialog.h"

#include "client/technology/TechDataManager.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/waiting/Ask.h"
#include "protocol/messages/lobby/officer_bag.h"

PANEL(PanelExchangeDialog, nodes(GConsumeGoodLoader, GTargetGoodLoader, GNameText, OwnedText),
      clicks(OnBuyClick, OnCloseClick));

void PanelExchangeDialog::SetData(std::function<void()> buy, const TradingMarketWare& info)
{
    _onConfirmCallback = std::move(buy);
    _info = info;
    SkeinPanel::SetData();
}

void PanelExchangeDialog::UpdateView()
{
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(GConsumeGoodLoader)->SetData(_info.costId, _info.costNumber);
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(GTargetGoodLoader)->SetData(_info.goodsId, _info.goodsNumber);
    const Goods* goods = GoodsManager::GetGoods(_info.goodsId);
    GNameText->SetText(goods ? goods->name() : "");
    if (!GoodsManager::IsSkinItem(_info.goodsId)) return;
    ShowIfOwned();
    TechDataManager::Instance()->OnSkinAtlasChange.Add(this, &PanelExchangeDialog::ShowIfOwned);
    TechDataManager::Instance()->OnLobbySkinAtlasReq();
    AskQuietly<LobbyBagListReq, LobbyBagListRep>(this, {}, [this](const auto& reply) {
        _bag = reply.itemList;
        ShowIfOwned();
    });
}

void PanelExchangeDialog::ShowIfOwned()
{
    const Goods* goods = GoodsManager::GetGoods(_info.goodsId);
    OwnedText->SetVisible(goods && SkinGoods::IsOwned(*goods, _bag));
}

void PanelExchangeDialog::OnBuyClick(ui::Event&)
{
    const auto buy = std::move(_onConfirmCallback);
    Close();
    if (buy) buy();
}
