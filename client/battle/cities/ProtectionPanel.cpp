/*
 * Runs the shield window that cities and harbours share. The reply sets two countdowns, one for
 * the present shield and one for the wait before the next, and fills the list of items. A click
 * uses an item in stock or offers it for gems, and the derived class decides what follows the use
 * of one in stock. Closing through Finish runs the opener's action.
 */
#include "client/battle/cities/ProtectionPanel.h"

#include "client/battle/cities/PanelCityProtectItem.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/ui/AudioManager.h"
#include "client/ui/Countdown.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/BuyForGems.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/shop.h"

void ProtectionPanel::SetData(const MapObjId& id, std::function<void()> action)
{
    _mapObjId = id;
    _onAction = std::move(action);
    SkeinPanel::SetData();
}

void ProtectionPanel::Start()
{
    // The request in SendProtocol names no handler, so the reply arrives through this listener. It
    // has to be in place before SetProtocol.
    Listen<ProtectSystemInfoRep>(&ProtectionPanel::OnProtectSystemInfoRep);
    SetProtocol();
    SetStart();
}

void ProtectionPanel::SendProtocol()
{
    AskToShow<ProtectSystemInfoReq, ProtectSystemInfoRep>(this,
                                                          {.sceneId = Session::EnterBattleData->id, .id = _mapObjId});
}

void ProtectionPanel::OnProtectSystemInfoRep(const Shared<ProtectSystemInfoRep::Data>& reply)
{
    enum { Protected, Open };
    _data = reply;
    _isInCD = reply->cd > 0;
    SetPage("cooldownTime_show", _isInCD);
    // cd is in milliseconds and remainTime below in seconds: a cd of 5000 and a remainTime of 5
    // both end at Now() + 5000.
    Countdown::Show(CDText, ServerClock::Now() + reply->cd, [this] {
        _isInCD = false;
        SetPage("cooldownTime_show", 0);
        // Each item was handed the old _isInCD when the list was filled, so the list is filled
        // again.
        TryUpdateView();
    });
    // Set before the countdown starts, so that it can't overwrite the Open page if the time is
    // already up.
    SetPage("ProtectTime_ColorChange", Protected);
    Countdown::Show(GTimeText, ServerClock::Now() + reply->remainTime * 1000, [this] {
        GTimeText->SetText(Localization::Get("CityProtect_UnProtect"));
        SetPage("ProtectTime_ColorChange", Open);
    });
    AudioManager::Instance()->PlayEffect("menu_pay");
    UpdateAfterProtocol();
}

void ProtectionPanel::UpdateView()
{
    GameUtils::SynPlayerGem();
    SkeinTools::SetGListData<PanelCityProtectItem>(GItemList, _data->itemList, [this](auto& item, auto& info, int32_t) {
        // Capturing the shared info keeps it alive for the click, even if a new reply replaces
        // _data.
        item.SetData(*info, _isInCD, [this, info] { OnOperateCallback(*info); });
    });
}

void ProtectionPanel::OnOperateCallback(const ProtectItemInfo& item)
{
    const int32_t goodsId = item.goodsId;
    if (item.num > 0) {
        RequestBuyProtect(goodsId, false);
        return OnUsed();
    }
    const LobbyShop* offer = Config<TLobbyShop>().Get(goodsId);
    // Without an offer in the shop table the click has no effect.
    if (!offer) return;
    BuyForGems(this, "", Localization::Get(GetQuestion()), offer->originalPrice, [this, goodsId] {
        RequestBuyProtect(goodsId, true);
        // A purchase ends the window for cities and harbours alike; OnUsed has no part in it.
        Finish();
    });
}

void ProtectionPanel::RequestBuyProtect(int32_t goodsId, bool isNeedBuy)
{
    SocketWorker::Instance()->SendProtocol<ProtectSystemBuyReq>(
        {.sceneId = Session::EnterBattleData->id, .id = _mapObjId, .isNeedBuy = isNeedBuy, .goodsId = goodsId});
}

void ProtectionPanel::Finish()
{
    Close();
    // Empties the member before the action runs, so a second Finish can't run it again.
    if (const auto act = std::exchange(_onAction, {})) act();
}
