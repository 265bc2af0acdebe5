/*
 * Shows one card with the number owned, and passes the player's choice to the function given to
 * SetData. Using a card calls it at once with false; buying goes through the gem dialog first and
 * calls it with true.
 */
#include "client/battle/policies/PanelPolicyCardUseItem.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/ui/boxes/BuyForGems.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/shop.h"
#include "engine/Log.h"

PANEL(PanelPolicyCardUseItem, nodes(IconLoader, lblName, lblDesc), clicks(OnUseBtnClick, OnPurchaseBtnClick),
      controllers(IsPay));

void PanelPolicyCardUseItem::SetData(int32_t goodId, int32_t ownNum, std::function<void(bool)> take)
{
    _goodId = goodId;
    _ownNum = ownNum;
    _take = std::move(take);
    SkeinPanel::SetData();
}

void PanelPolicyCardUseItem::UpdateView()
{
    // Below one card the page for buying is shown. It is set before the lookup, so it is right
    // even when the goods are unknown.
    SetPage("IsPay", _ownNum < 1);
    const Goods* goods = GoodsManager::GetGoods(_goodId);
    if (!goods) return;
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(IconLoader)->SetData(_goodId, _ownNum);
    lblName->SetText(goods->name());
    lblDesc->SetText(goods->description());
}

void PanelPolicyCardUseItem::OnPurchaseBtnClick(ui::Event&)
{
    const LobbyShop* offer = Config<TLobbyShop>().Get(_goodId);
    if (!offer) return Log::Error("Can't find goods config in LobbyShop {}", _goodId);
    // The dialog gets its own copy of the function, so a SetData on this row in the meantime can't
    // change which card is bought.
    BuyForGems(this, "", Localization::Get("PanelPolicyCardUse_PurchaseDoubleConfirm"), offer->originalPrice,
               [take = _take] { take(true); });
}
