/*
 * Asks how many pieces of a bag item to use and has the lobby use them. The reply first fills the
 * result dialog, then goes to the caller's callback, and after closing updates the free time of
 * the tech tree.
 */
#include "client/officers/bag/PanelBagUse.h"

#include "client/core/ConfigSets.h"
#include "client/session/player/RoleProgress.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/goods/PanelGoodsResultShowDialog.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/goods.h"

PANEL(PanelBagUse, nodes(GoodIconLoader, InputText, NameText),
      clicks(OnSubtractionClick, OnAddClick, OnMaxClick, OnUseClick, OnCloseClick));

void PanelBagUse::InitPanel(const OfficerBagBean& item, Used used)
{
    _confirmCallback = std::move(used);
    const Goods* goods = Config<TGoods>().Get(item.itemId);
    const GoodsTypeRow* type = goods ? Config<TGoodsType>().Get(goods->goodsType) : nullptr;
    // The flag is true only if the goods type has useMaxNumber at 1; a missing type row makes it
    // false. The amount runs from 1 to the owned count.
    GoodsOperateBase::InitPanel(item.itemId, item.itemNum, 1, item.itemNum, type && type->useMaxNumber == 1);
    NameText->SetText(_goodsConfig->name());
}

void PanelBagUse::OnUseClick(ui::Event&)
{
    Ask<LobbyExchangeGoodsReq, LobbyExchangeGoodsRep>(this, {.goodId = _goodsConfig->id, .goodNum = OperateNum()},
                                                      &PanelBagUse::OnLobbyExchangeGoodsRep);
    // Doesn't wait for the reply, so it reports the request and not its outcome.
    Monitor::Use(*_goodsConfig, OperateNum());
}

void PanelBagUse::OnLobbyExchangeGoodsRep(const LobbyExchangeGoodsRep::Data& reply)
{
    UIManager::Instance()->AddPopupPanel<PanelGoodsResultShowDialog>()->SetData(reply);
    _confirmCallback(reply);
    Close();
    RoleProgress::SetTechTreeFreeTime(reply.techTreeFreeTime);
}
