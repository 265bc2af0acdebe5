#include "client/battle/policies/PanelPolicyCardUseItem.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/ui/boxes/BuyForGems.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/shop.h"
#include "engine/Log.h"
#include "toolkit/design/Format.h"

PANEL(PanelPolicyCardUseItem, nodes(IconLoader, lblName, lblDesc), clicks(OnUseBtnClick, OnPurchaseBtnClick),
      controllers(IsPay));

void PanelPolicyCardUseItem::SetData(int32_t goodId, int32_t ownNum, int32_t room, std::function<void(bool)> take)
{
    _goodId = goodId;
    _ownNum = ownNum;
    _room = room;
    _take = std::move(take);
    SkeinPanel::SetData();
}

void PanelPolicyCardUseItem::UpdateView()
{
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
    if (_room < 1) return Tell("101461"); // as the battle says it
    BuyForGems(this, "", ui::Format(Localization::Get("PanelPolicyCardUse_PurchaseDoubleConfirm"), {_room}),
               offer->originalPrice, [take = _take] { take(true); });
}
