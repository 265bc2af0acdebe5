/*
 * Runs the troops window for the place selected on the map: it sets up the tabs, listens for the
 * server's replies and hands the results to the pages. For the player's own base it first asks for
 * the refill and expansion queues, and for the stock once both have come; elsewhere it asks for
 * the stock straight away. The stock reply then fills both list pages. Orders that change a queue
 * start the same round again through OnQueueChanged. _pi names the place throughout.
 */
#include "client/battle/troops/PanelTroopsMain.h"

#include "client/battle/objects/ActorKind.h"
#include "client/battle/objects/ArmyType.h"
#include "client/battle/select/Selector.h"
#include "client/battle/troops/PanelFormationTroop.h"
#include "client/battle/troops/PanelRefillTroop.h"
#include "client/battle/troops/PanelTroopsExpand.h"
#include "client/battle/troops/PanelTroopsList.h"
#include "client/core/ConfigSets.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/guide/GuideManager.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "config/tables/army.h"
#include "protocol/messages/ls/army_formation.h"

PANEL(PanelTroopsMain, nodes(TabCom, Tab0, TitleResourceCom), clicks(OnCloseClick), controllers(Title_Change));

void PanelTroopsMain::OnCreate()
{
    // Copied, so that the window stays with its place when the player selects something else.
    if (const PickInfo* selected = Selector::Instance()->ActiveSelection()) _pi = *selected;
}

void PanelTroopsMain::SetData(int32_t curSelectedTab)
{
    _curSelectedTab = curSelectedTab;
    SkeinPanel::SetData();
}

// --- Whose it is

bool PanelTroopsMain::IsOwn() const
{
    return _pi._id.owner == PlayerManager::MainPlayer()._id;
}

bool PanelTroopsMain::IsGangCity() const
{
    return _pi._id.owner == GameUtils::GangId();
}

bool PanelTroopsMain::IsCarrier() const
{
    return ActorKind::IsTroopTp(_pi._armyType);
}

// --- Opening

int32_t PanelTroopsMain::FindOpenFillupLevel() const
{
    // Goes up from level 1 to the first row with a refill queue: queues of 0, 0, 1 give 3. The
    // first missing row ends the search with -1, so levels in the table must follow on one another
    // without a gap.
    const auto& products = Config<TArmyBuildingProduct>();
    for (int32_t level = 1;; level++) {
        const auto* row = products.Get({CurrentBattle::Id(), _pi._weaponType, level});
        if (!row) return -1;
        if (row->fillupQueue > 0) return level;
    }
}

void PanelTroopsMain::ShowKind()
{
    enum { Base, Carrier, Ship };
    const int32_t type = _pi._armyType;
    int32_t kind = Base;
    // Anything that isn't the player's gets the Carrier page, even a base on land. An own carrier
    // is tested before IsCarrier, so it can't end up as Ship.
    if (!IsOwn() || type == ArmyType::Carrier)
        kind = Carrier;
    else if (IsCarrier())
        kind = Ship;
    TabCom->GetController("Building_Change")->SetSelectedIndex(kind);
    TabCom->GetController("isOwn")->SetSelectedIndex(!IsOwn());

    // The values are page numbers, and PanelTroopsList gets the chosen one as titleChange. It
    // compares with 3 for Other, so a new kind put before that must be matched there.
    enum { Land, Air, Naval, Other };
    const bool isLand = type == ArmyType::LandBase || type == ArmyType::GangLandBase,
               isAir = type == ArmyType::AirBase || type == ArmyType::GangAirBase;
    SetPage("Title_Change", isLand ? Land : isAir ? Air : type == ArmyType::NavalBase ? Naval : Other);
}

void PanelTroopsMain::Start()
{
    // All listeners are in place before SendProtocol can ask for anything, so no reply is missed.
    Listen<StockInfoRep>(&PanelTroopsMain::OnStockInfoRep);
    Listen<SupplyArmyListRep>(&PanelTroopsMain::OnTroopsQueneRes);
    Listen<SupplyArmyRep>(&PanelTroopsMain::OnQueueChanged<SupplyArmyRep::Data>);
    Listen<CancelSupplyArmyRep>(&PanelTroopsMain::OnQueueChanged<CancelSupplyArmyRep::Data>);
    Listen<UpLevelArmyRep>(&PanelTroopsMain::OnQueueChanged<UpLevelArmyRep::Data>);
    Listen<CancelUpLevelArmyRep>(&PanelTroopsMain::OnQueueChanged<CancelUpLevelArmyRep::Data>);
    // Who has just been formed stands in the open list.
    SocketWorker::Listeners(BuildListRes::PROTOCOL_TYPE).Add(this, [this](const auto&) {
        if (_data && _curSelectedTab == e_troopList) SendStockReq();
    });
    _openFillupLevel = FindOpenFillupLevel();
    ShowKind();
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();

    _csPanelTroopsList = AddTab<PanelTroopsList>(e_troopList);
    _csPanelFormationTroop = AddTab<PanelFormationTroop>(e_train);
    _csPanelRefillTroop = AddTab<PanelRefillTroop>(e_refill);
    _csPanelTroopsExpand = AddTab<PanelTroopsExpand>(e_expand);
    // The same class as the first tab, but for the troops of allies.
    _csPanelTroopsGangList = AddTab<PanelTroopsList>(e_allied, true);
    _csPanelRefillTroop->SetParent(this);
    _csPanelTroopsExpand->SetParent(this);
    _tabController->SetSelectedIndex(_curSelectedTab);
    InitTabs();
    SetProtocol();
    SetStart();
}

void PanelTroopsMain::SendProtocol()
{
    // Without the player's own base there are no queues to wait for, so the stock is asked for
    // directly.
    if (!IsOwnTroopBase()) return SendStockReq();
    if (_curSelectedTab != e_train) _csPanelFormationTroop->Init(_pi); // else it has begun already
    // Both queues are asked for whichever tab is open, because OnTroopsQueneRes holds the stock
    // back until each has come.
    _csPanelRefillTroop->RequestQueue();
    _csPanelTroopsExpand->RequestQueue();
}

void PanelTroopsMain::SendStockReq()
{
    AskToShow<StockInfoReq, StockInfoRep>(this, {.mapObjId = _pi._id});
}

// --- What the server tells

// How an order went. What has come of it may not be told with that.
template <class Reply>
void PanelTroopsMain::OnQueueChanged(const Reply& reply)
{
    ErrCodeManager::ShowServerError(reply.retCode);
    // Only the queue that the open tab can have changed is asked for. The troop list counts for
    // expansion, since it has an expand button of its own.
    if (_curSelectedTab == e_refill) _csPanelRefillTroop->RequestQueue();
    if (_curSelectedTab == e_expand || _curSelectedTab == e_troopList) _csPanelTroopsExpand->RequestQueue();
}

// Whatever has changed in the queues has changed the troops too.
void PanelTroopsMain::OnTroopsQueneRes(const Shared<SupplyArmyListRep::Data>& reply)
{
    // Both queues come in the same message, and `type` tells them apart. Only the expansion list
    // is kept, for the button on the troop list.
    if (reply->type == PanelRefillTroop::Type) {
        _hadRefreshFillup = true;
    } else {
        _expandData = reply;
        _hadRefreshLevelup = true;
    }
    // The first list to arrive waits for the other. Nothing here clears the flags, so after that
    // each further list asks for the stock by itself.
    if (_hadRefreshFillup && _hadRefreshLevelup) SendStockReq();
}

void PanelTroopsMain::OnStockInfoRep(const Shared<StockInfoRep::Data>& reply)
{
    // A stock reply about another place must not replace the troops shown here.
    if (reply->mapObjId != _pi._id) return;
    _data = reply;
    UpdateAfterProtocol();
}

void PanelTroopsMain::UpdateView()
{
    const int32_t title = Panel->GetController("Title_Change")->GetSelectedIndex();
    _csPanelTroopsList->SetData(_data, _expandData, this, false, title);
    // The allied page gets an empty expansion list, which keeps its expand button hidden.
    _csPanelTroopsGangList->SetData(_data, {}, this, true, title);
}

void PanelTroopsMain::OnTabChanged()
{
    _curSelectedTab = _tabController->GetSelectedIndex();
    // A page begins its work when its tab is opened. The two list pages need nothing here, as
    // UpdateView fills them.
    if (_curSelectedTab == e_train) _csPanelFormationTroop->Init(_pi);
    if (_curSelectedTab == e_refill) _csPanelRefillTroop->Init();
    if (_curSelectedTab == e_expand) _csPanelTroopsExpand->Init();
    // Indexed by tab, so the order must follow the tab values. The first and last are the same
    // class and share a guide.
    constexpr const char* pages[] = {"PanelTroopsList", "PanelFormationTroop", "PanelRefillTroop", "PanelTroopsExpand",
                                     "PanelTroopsList"};
    GuideManager::Instance()->CheckPanelGuide(pages[_curSelectedTab]);
}
