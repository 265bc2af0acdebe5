/*
 * Shows the troops aboard one carrier as cards and sends the chosen ones out or disbands them.
 * SetData stores the carrier and requests its stock; the reply lands in _stockInfo, from which
 * UpdateView fills the cards. The cards own the selection, and the counters and both orders read
 * it from there. The two callbacks tell the opener what happened, after the window has closed.
 */
#include "client/battle/troops/PanelTroopLoadFactor.h"

#include "client/battle/troops/Disbanding.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/waiting/Ask.h"
#include "protocol/messages/ls/army_order.h"
#include "protocol/messages/ls/supplyArmy.h"

PANEL(PanelTroopLoadFactor, nodes(GTroopsList, GCapacilyText, GSelectedCountText),
      clicks(OnSelectedAllClick, OnLanchOutClick, OnDisbandBtnClick, OnCloseClick),
      controllers(IsSelectTroop, Select_all, Troops_IsExist));

void PanelTroopLoadFactor::SetData(const MapObjId& carrier, std::function<void()> launched,
                                   std::function<void()> disbanded)
{
    _mapObjId = carrier;
    _onLanchOutCallback = std::move(launched);
    _onDisbandCallback = std::move(disbanded);
    // The carrier must be stored by now, since SendProtocol puts it in the request.
    SetProtocol();
    SkeinPanel::SetData();
}

void PanelTroopLoadFactor::OnCreate()
{
    Listen<StockInfoRep>(&PanelTroopLoadFactor::OnStockInfoRep);
}

void PanelTroopLoadFactor::SendProtocol()
{
    AskToShow<StockInfoReq, StockInfoRep>(this, {.mapObjId = _mapObjId});
}

void PanelTroopLoadFactor::OnStockInfoRep(const Shared<StockInfoRep::Data>& reply)
{
    // A reply about another carrier would show the wrong troops under this one.
    if (reply->mapObjId != _mapObjId) return;
    _stockInfo = reply;
    UpdateAfterProtocol();
}

void PanelTroopLoadFactor::UpdateView()
{
    SetPage("Troops_IsExist", !_stockInfo->loadList.empty());
    GCapacilyText->Fill({_stockInfo->curLoad, _stockInfo->maxLoad});
    _cards.Show(GTroopsList, _stockInfo->loadList, false, [this] { RefreshSelected(); });
    RefreshSelected();
}

void PanelTroopLoadFactor::RefreshSelected()
{
    const size_t count = _cards.Selected().size();
    SetPage("IsSelectTroop", count > 0);
    SetPage("Select_all", _cards.AreAllSelected());
    GSelectedCountText->Fill({count, _cards.Count()});
}

void PanelTroopLoadFactor::OnSelectedAllClick(ui::Event&)
{
    // With 3 of 5 selected this selects all 5; with all 5 selected it clears them.
    _cards.SelectAll(!_cards.AreAllSelected());
    RefreshSelected();
}

void PanelTroopLoadFactor::OnLanchOutClick(ui::Event&)
{
    UnloadReq::Data order{.depotId = _mapObjId, .type = UnloadReq::Sortie};
    for (const auto& troop : _cards.Selected()) {
        order.downList.push_back(troop->id);
        Monitor::SetOutFromCarrier(troop->type.weapType);
    }
    SocketWorker::Instance()->SendProtocol<UnloadReq>(order);
    // Taken out of the panel before Close, so that the callback no longer depends on the panel's
    // members when it runs.
    const auto launched = std::move(_onLanchOutCallback);
    Close();
    if (launched) launched();
}

void PanelTroopLoadFactor::OnDisbandBtnClick(ui::Event&)
{
    if (!_stockInfo) return;
    AskToDisband(*_stockInfo, _cards.Selected(), [self = Ref(this), place = _mapObjId](std::vector<MapObjId> ids) {
        // The player may answer after the window has gone; then nothing is sent.
        if (!self) return;
        Monitor::DissolveTroop();
        SocketWorker::Instance()->SendProtocol<SeveranceArmyReq>({.factory = place, .mapObjId = std::move(ids)});
        // Only noted for now: OnCloseClick reports it once, however many times troops were
        // disbanded.
        self->isHaveDisband = true;
    });
}

void PanelTroopLoadFactor::OnCloseClick(ui::Event&)
{
    const auto disbanded = isHaveDisband ? std::move(_onDisbandCallback) : nullptr;
    Close();
    if (disbanded) disbanded();
}
