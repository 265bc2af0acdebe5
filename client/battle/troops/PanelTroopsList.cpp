/*
 * Shows the troops in a building or aboard a carrier as cards to select, and sends what the player
 * orders for them: launch, expel, disband or expand. PanelTroopsMain hands in the stock and, for
 * one of its two tabs of this class, the list of what can be expanded. UpdateView builds the
 * cards, and RefreshSelectNum keeps the count and the buttons in step with the selection.
 * _isGangTroops tells the two tabs apart: it decides which list is shown and what the disband
 * button does.
 */
#include "client/battle/troops/PanelTroopsList.h"

#include "client/battle/troops/Disbanding.h"
#include "client/battle/troops/PanelExpandDialog.h"
#include "client/battle/troops/PanelTroopLoadFactor.h"
#include "client/battle/troops/PanelTroopsMain.h"
#include "client/battle/troops/TroopWndManager.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/weapon.h"
#include "protocol/messages/ls/army_order.h"
#include "protocol/messages/ls/build.h"
#include "protocol/messages/ls/supplyArmy.h"

#include <algorithm>

PANEL(PanelTroopsList, nodes(CapacityValueLabel, SelectNumValueLabel, AutoBtn, TroopsList),
      clicks(OnSelectAllClick, OnLaunchClick, OnExpelBtnClick, OnDisbandBtnClick, OnViewLoadingClick, OnExpandClick),
      controllers(Troops_IsExist, Troops_IsSelect, TabFunction_Change, SelectAll_State, AutoDispatch_Show, View Loading,
                  expandBTN_show));

void PanelTroopsList::SetData(const Shared<StockInfoRep::Data>& data, const Shared<SupplyArmyListRep::Data>& expandData,
                              const Ref<PanelTroopsMain>& troopsMain, bool isGangTroopsTab, int32_t titleChange)
{
    _data = data;
    _expandData = expandData;
    _csTroopsMain = troopsMain;
    _isGangTroops = isGangTroopsTab;
    _titleChange = titleChange;
    SkeinPanel::SetData();
}

void PanelTroopsList::Start()
{
    AutoBtn->onChange.Add(this, &PanelTroopsList::OnAutoLaunchToggleChanged);
    SetStart();
}

// The player comes back to this page.
void PanelTroopsList::OnEnable()
{
    // Until the first SetData there is no stock, and so no id of a place to ask about.
    if (_data && _csTroopsMain) RequestStock();
}

void PanelTroopsList::RequestStock()
{
    // The reply gets no handler here. PanelTroopsMain listens for it and calls SetData on this
    // page again.
    AskToShow<StockInfoReq, StockInfoRep>(this, {.mapObjId = _data->mapObjId});
}

void PanelTroopsList::OnDisable()
{
    // A selection doesn't outlast leaving the page. The labels are touched only once the page has
    // started.
    _cards.SelectAll(false);
    if (IsStart()) RefreshSelectNum();
}

// --- What is shown

// Elsewhere than at home the player's troops are the allied ones.
const TroopCards::Troops& PanelTroopsList::Troops() const
{
    const bool isHome = _csTroopsMain->IsOwn() || _csTroopsMain->IsGangCity();
    // The condition covers both parts of the "or". In the gang's own city the first tab shows
    // loadList and the allied tab alliesLoadList; in a place that is neither the player's nor the
    // gang's, both show alliesLoadList.
    return _isGangTroops || !isHome ? _data->alliesLoadList : _data->loadList;
}

void PanelTroopsList::UpdateView()
{
    enum { NoneYet, NoneOfAllies, Some };
    // Has to equal Other in PanelTroopsMain::ShowKind, since titleChange is the page that was set
    // there.
    constexpr int32_t OtherBuilding = 3;
    const bool isOfAllies = _isGangTroops || _csTroopsMain->IsOtherTroopBase();
    SetPage("AutoDispatch_Show", _titleChange != OtherBuilding);
    SetPage("Troops_IsExist", !Troops().empty() ? Some : isOfAllies ? NoneOfAllies : NoneYet);
    SetPage("TabFunction_Change", _isGangTroops);
    CapacityValueLabel->Fill({_data->curLoad, _data->maxLoad});
    _cards.Show(
        TroopsList, Troops(), _isGangTroops, [this] { RefreshSelectNum(); },
        [this](const StockBean& troop) { return IsShowExpand(troop); });
    // Comes after Show, because it counts the cards and reads their selection.
    RefreshSelectNum();
    if (!_isGangTroops) AutoBtn->SetSelected(_data->autoSortie);
}

const SupplyBean* PanelTroopsList::FindSupply(const MapObjId& army) const
{
    // The allied tab is given no expansion data, so nothing can be expanded there.
    if (!_expandData) return nullptr;
    const auto found = std::ranges::find(_expandData->supplyList, army, [](const auto& each) { return each->army; });
    return found == _expandData->supplyList.end() ? nullptr : found->get();
}

// The level to which it can be expanded now, or 0.
int32_t PanelTroopsList::IsShowExpand(const StockBean& troop) const
{
    const SupplyBean* supply = FindSupply(troop.id);
    if (!supply) return 0;
    const int32_t level =
        TroopWndManager::ToExpandMaxLevel(troop.armyLevel, TroopWndManager::PriceOf(*supply),
                                          {_expandData->money, _expandData->people, supply->materials});
    // A troop of level 3 that can reach 5 gives 5; if 3 is the highest it can reach, it gives 0,
    // which hides the button.
    return level > troop.armyLevel ? level : 0;
}

static bool CanCarry(const StockBean& troop)
{
    const auto* weapon = Config<TCombatWeaponInfo>().Get(troop.type.weapType);
    // A weapon without a config row counts as one that carries nothing.
    return weapon && weapon->loadFactor > 0;
}

void PanelTroopsList::RefreshSelectNum()
{
    const TroopCards::Troops selected = _cards.Selected();
    // Set only when exactly one troop is selected; the buttons for cargo and expanding depend on
    // that. The pointer stays valid because `selected` holds the bean until the end of the method.
    const StockBean* single = selected.size() == 1 ? selected.front().get() : nullptr;
    SelectNumValueLabel->Fill({selected.size(), _cards.Count()});
    SetPage("Troops_IsSelect", !selected.empty());
    SetPage("SelectAll_State", _cards.AreAllSelected());
    SetPage("View Loading", single && CanCarry(*single));
    SetPage("expandBTN_show", single && IsShowExpand(*single) > 0);
}

void PanelTroopsList::OnSelectAllClick(ui::Event&)
{
    // Selects all, unless all are selected already; then it clears them.
    _cards.SelectAll(!_cards.AreAllSelected());
    RefreshSelectNum();
}

// --- What the player does

void PanelTroopsList::OnAutoLaunchToggleChanged(ui::Event&)
{
    // UpdateView sets the button from the same flag, so a change that merely repeats it sends
    // nothing back to the server.
    if (!_data || AutoBtn->IsSelected() == _data->autoSortie) return;
    // Kept at once, without waiting for an answer, so that the next comparison is made with what
    // was last ordered.
    _data->autoSortie = AutoBtn->IsSelected();
    SocketWorker::Instance()->SendProtocol<BuildAutoSortieChangeReq>(
        {.id = _data->mapObjId, .flag = _data->autoSortie});
}

void PanelTroopsList::Unload(int32_t type)
{
    // Launching and expelling are the same message and differ only in `type`.
    UnloadReq::Data order{.depotId = _data->mapObjId, .type = type};
    for (const auto& troop : _cards.Selected()) {
        order.downList.push_back(troop->id);
        if (_csTroopsMain->IsCarrier())
            Monitor::SetOutFromCarrier(troop->type.weapType);
        else
            Monitor::SetOutFromBase(troop->type.weapType);
    }
    // With nothing selected the window stays open and no order goes out.
    if (order.downList.empty()) return;
    SocketWorker::Instance()->SendProtocol<UnloadReq>(order);
    _csTroopsMain->Close();
}

void PanelTroopsList::OnLaunchClick(ui::Event&)
{
    Unload(UnloadReq::Sortie);
}

void PanelTroopsList::OnExpelBtnClick(ui::Event&)
{
    Unload(UnloadReq::Expel);
}

void PanelTroopsList::OnDisbandBtnClick(ui::Event&)
{
    // Troops of allies are sent away from here, not disbanded, and without a question.
    if (_isGangTroops) return Unload(UnloadReq::Expel);
    // The answer comes later, when the page may be gone or show new data. So the page is held by a
    // checked Ref, and the place is copied now.
    AskToDisband(*_data, _cards.Selected(), [self = Ref(this), place = _data->mapObjId](std::vector<MapObjId> ids) {
        if (!self) return;
        Monitor::DissolveTroop();
        SocketWorker::Instance()->SendProtocol<SeveranceArmyReq>({.factory = place, .mapObjId = std::move(ids)});
        self->RequestStock(); // who is left
        self->_cards.SelectAll(false);
        self->RefreshSelectNum();
    });
}

void PanelTroopsList::OnViewLoadingClick(ui::Event&)
{
    const TroopCards::Troops selected = _cards.Selected();
    // The cargo window is for a single troop, so none and several each get their own message.
    if (selected.size() != 1)
        return Tell(selected.empty() ? "TROOP_LOADFACTOR_SELECTED_PROMPT_NO"
                                     : "TROOP_LOADFACTOR_SELECTED_PROMPT_MULTIPLE");
    // Both callbacks hold the window, not this page, and check that it is still there: one closes
    // it, the other asks for the stock anew.
    UIManager::Instance()->AddPopupPanel<PanelTroopLoadFactor>()->SetData(
        selected.front()->id,
        [window = _csTroopsMain] {
            if (window) window->Close();
        },
        [window = _csTroopsMain] {
            if (window) window->SendStockReq();
        });
}

void PanelTroopsList::OnExpandClick(ui::Event&)
{
    const TroopCards::Troops selected = _cards.Selected();
    // Goes by the first selected troop. It is none when the expansion list is missing or doesn't
    // have that troop.
    const SupplyBean* supply = selected.empty() ? nullptr : FindSupply(selected.front()->id);
    if (!supply) return;
    // A damaged troop has to be refilled before it can rise; PanelTroopsExpand::OnExpandAllClick
    // skips such troops too.
    if (selected.front()->currHp < selected.front()->maxHp) return Tell("TROOP_TROOPLIST_HPPROMPT");
    UIManager::Instance()->AddPopupPanel<PanelExpandDialog>()->SetData(
        _expandData->money, _expandData->people, *supply,
        [self = Ref(this), place = _data->mapObjId](const MapObjId& army, int32_t level) {
            if (!self) return;
            SocketWorker::Instance()->SendProtocol<UpLevelArmyReq>(
                {.armys = {Share(UpLevelBean{army, level})}, .mapObjId = place});
            // Hidden without waiting for the reply, so that the same order isn't given twice. The
            // next RefreshSelectNum decides anew.
            self->SetPage("expandBTN_show", 0);
        });
}
