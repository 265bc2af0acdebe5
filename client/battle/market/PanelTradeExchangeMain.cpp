/*
 * Runs the market window: it asks the server for the offer, shows the wares and the time left, and
 * handles buying and paying for a new offer. TradingMarketInfoRes is the one way an offer gets in:
 * OnTradingMarketInfoRes stores it in _data and redraws, whether it was asked for at the start,
 * after a purchase, at the end of the countdown or by a paid refresh. A purchase goes from Choose
 * through the dialog to RequestBuyGoods and OnBought. A refresh first asks for the price, then
 * perhaps the player, and only then sends the order.
 */
#include "client/battle/market/PanelTradeExchangeMain.h"

#include "client/battle/market/PanelExchangeDialog.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/Selector.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/texts/NumberText.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/AudioManager.h"
#include "client/ui/Countdown.h"
#include "client/ui/PlayerState.h"
#include "client/ui/Utility.h"
#include "client/ui/boxes/BuyForGems.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/goods/ShowInfo.h"
#include "client/ui/panels/GreyToRead.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/goods.h"
#include "engine/device/Preferences.h"
#include "protocol/messages/lobby/shop.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelTradeExchangeMain,
      nodes(GLevelText, GRefreshTimeText, GConsumeText, GItemList, GRefreshBtn, GConsumeItemLoader, GTitleResCom),
      clicks(OnRefreshBtnClick, OnCloseClick), controllers(State_IsChange, Cost_IsRed));

void PanelTradeExchangeMain::OnCreate()
{
    // A first guess, which SetData replaces if the opener names a market.
    if (const PickInfo* market = Selector::Instance()->ActiveSelection()) _mapObjId = market->_id;
}

void PanelTradeExchangeMain::SetData(MapObjId mapObjId, std::function<void()> onCloseAction)
{
    _mapObjId = mapObjId;
    _onCloseAction = std::move(onCloseAction);
}

void PanelTradeExchangeMain::Start()
{
    // Off until the first offer is here, since the steps behind this button read _data without a
    // check.
    GRefreshBtn->SetTouchable(false);
    SkeinManager::AddComponentScript<PanelTitleResource>(GTitleResCom)->SetData();
    // Hooked up before the first request goes out, so that its answer finds the handler.
    Listen<TradingMarketInfoRes>(&PanelTradeExchangeMain::OnTradingMarketInfoRes);
    // The shop above may have sold what pays for a new offer.
    SocketWorker::Listeners(LobbyPurchaseItemRep::PROTOCOL_TYPE).Add(this, [this](const auto&) { RequestInfo(); });
    SetProtocol();
    SkeinPanel::SetData();
    SetStart();
}

void PanelTradeExchangeMain::SendProtocol()
{
    AskToShow<TradingMarketInfoReq, TradingMarketInfoRes>(this, {.id = _mapObjId});
}

void PanelTradeExchangeMain::RequestInfo()
{
    // The same question as in SendProtocol, for a window that already shows an offer. The answer
    // needs no handler here, as the listener set in Start takes it.
    AskQuietly<TradingMarketInfoReq, TradingMarketInfoRes>(this, {.id = _mapObjId});
}

// --- The offer

void PanelTradeExchangeMain::OnTradingMarketInfoRes(const Shared<TradingMarketInfoRes::Data>& reply)
{
    // The answer may be about another market, whose offer must not replace this one.
    if (reply->id != _mapObjId) return;
    _data = reply;
    GRefreshBtn->SetTouchable(true);
    GameUtils::SynPlayerGem();
    // The map marks markets whose offer has changed since.
    Preferences::SetText(
        fmt::format("{}{}{}TradeRefreshTime", Session::EnterBattleData->id, _mapObjId.owner, _mapObjId.instance),
        ui::Format("{0}", {ui::Moment{UtilityTools::UtcToServerTime(ServerClock::Now() + _data->nextRefreshTime)}}));
    UpdateAfterProtocol();
}

void PanelTradeExchangeMain::UpdateView()
{
    // The level comes from the object on the map, not from the reply. If the map does not have it
    // now, the text stays as it is.
    if (const Ref<Actor> market = ActorManager::Instance()->TryGetActor(_mapObjId))
        GLevelText->SetText(LevelText(market->InstLevel()));
    ShowWares();
    ShowRefresh();
}

void PanelTradeExchangeMain::ShowWares()
{
    SetPage("State_IsChange", !_data->wares.empty());
    SkeinTools::SetGListData<PanelTradeExchangeItem>(
        GItemList, _data->wares,
        [this](auto& item, const Ware& ware, int32_t) { item.SetData(ware, [this](const Ware& it) { Choose(it); }); });
}

void PanelTradeExchangeMain::ShowRefresh()
{
    // The item that pays for a new offer, which is not one of the wares.
    const Goods* item = GoodsManager::GetGoods(_data->goodsId);
    ShowIcon(GConsumeItemLoader, item ? item->icon() : "");
    SetPage("Cost_IsRed", NeedItemNum() > 0);
    GConsumeText->SetText("x" + std::to_string(_data->costNum));
    // A newer offer makes a waiting request needless. nextRefreshTime is a span counted from now,
    // not a moment; when it has run out, RequestInfo follows after a short delay, and its answer
    // starts the next countdown.
    _nextRequest.Stop();
    Countdown::Show(
        GRefreshTimeText, ServerClock::Now() + _data->nextRefreshTime,
        [this] { _nextRequest = After(1, [this] { RequestInfo(); }); },
        [](int64_t seconds) {
            return ui::Format(Localization::Get("RefreshTime"),
                              {Utility::SecondsToTimeLeftString(static_cast<double>(seconds))});
        });
}

// --- Buying

void PanelTradeExchangeMain::Choose(const Ware& ware)
{
    // The window may be gone by the time the player confirms, so the callback tests its Ref before
    // it buys. The ware is captured too, and so is the one he tapped even if the offer has
    // changed.
    UIManager::Instance()->AddPopupPanel<PanelExchangeDialog>()->SetData(
        [self = Ref(this), ware] {
            if (self) self->RequestBuyGoods(ware);
        },
        *ware);
}

void PanelTradeExchangeMain::RequestBuyGoods(const Ware& ware)
{
    Ask<TradingMarketBuyReq, TradingMarketBuyRes>(this, {.id = _mapObjId, .wareId = ware->instanceId},
                                                  [this, ware](const auto&) { OnBought(ware); });
}

void PanelTradeExchangeMain::OnBought(const Ware& ware)
{
    // This is the object the list shows, so ShowWares marks it as bought now, without waiting for
    // the answer to RequestInfo.
    ware->wasBought = true;
    UIManager::Instance()->ShowGoodsResultShowDialog({{.id = ware->goodsId, .num = ware->goodsNumber}});
    Monitor::PurchaseInTradeStore(ware->goodsId, ware->goodsNumber, ware->costId, ware->costNumber);
    ShowWares();
    RequestInfo(); // the ware may be what pays for a new offer
}

// --- A new offer

void PanelTradeExchangeMain::OnRefreshBtnClick(ui::Event&)
{
    // Pays nothing yet: the reply brings the price in diamonds, and OnRefreshPrice goes on from
    // there.
    Ask<TradingMarketRefreshDiamondReq, TradingMarketRefreshDiamondRes>(this, {.id = _mapObjId},
                                                                        &PanelTradeExchangeMain::OnRefreshPrice);
}

// The price is that of all items.
void PanelTradeExchangeMain::OnRefreshPrice(const TradingMarketRefreshDiamondRes::Data& reply)
{
    // Only the lacking items are paid for in diamonds. If 10 items cost 500 diamonds and the
    // player has 4, each is 50, he lacks 6 and the price is 300. The division drops fractions, and
    // a cost of 0 must not reach it.
    const int64_t each = _data->costNum == 0 ? 0 : reply.diamond / _data->costNum;
    const int32_t price = ToInt(static_cast<double>(each * NeedItemNum()));
    // Nothing to pay in diamonds, so no question. With 12 items against a cost of 10 the need is
    // -2 and the price negative; RequestRefresh turns that into 0.
    if (NeedItemNum() < 1 || price < 1) return RequestRefresh(price);
    // While he thinks about it, a new offer may come for nothing.
    BuyForGems(this, "DIAMOND_USE_TITLE", ui::Format(Localization::Get("Store_Tip2"), {NeedItemNum()}), price,
               [this, price, wares = _data->wares] {
                   // Once the wares are others than those he was asked about, his consent no
                   // longer counts and nothing is sent.
                   if (_data->wares == wares) RequestRefresh(price);
               });
}

void PanelTradeExchangeMain::RequestRefresh(int32_t diamonds)
{
    // With enough items the order names the full cost and no diamonds; otherwise all the items he
    // has, and diamonds for the rest. At a cost of 10 with 4 in hand that is 4 items and 300
    // diamonds.
    Ask<TradingMarketRefreshReq, TradingMarketInfoRes>(this,
                                                       {.id = _mapObjId,
                                                        .goodsId = _data->goodsId,
                                                        .costNum = NeedItemNum() < 1 ? _data->costNum : _data->maxNum,
                                                        .costDiamond = std::max(0, diamonds)},
                                                       [this](const auto&) {
                                                           GreyToRead(*this, {GRefreshBtn}); // the next tap pays again
                                                           AudioManager::Instance()->PlayEffect("action_success");
                                                       });
}

void PanelTradeExchangeMain::OnCloseClick(ui::Event&)
{
    // Moved to a local, so that it outlives whatever Close does to the window.
    const auto closed = std::move(_onCloseAction);
    Close();
    if (closed) closed();
}
