#include "client/battle/affairs/PanelInternalAffarisBuild.h"
#include "client/core/Session.h"
#include "client/core/time/ServerClock.h"

#include "client/battle/affairs/PanelAffarisBuildItem.h"
#include "client/battle/affairs/PanelAffarisBuildQueueItem.h"
#include "client/battle/affairs/PanelAffarisBuildWaitItem.h"
#include "client/battle/construction/PanelConsumeItem.h"
#include "client/battle/hud/commands/PanelCommandsItem.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/CommandId.h"
#include "client/battle/select/CommandManager.h"
#include "client/battle/select/Selector.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/session/CommonInfoManager.h"
#include "client/session/scenes/GameLobbyManager.h"
#include "client/shop/PayManager.h"
#include "client/ui/Countdown.h"
#include "client/ui/PlayerState.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/skill.h"
#include "engine/Clock.h"
#include "engine/device/Preferences.h"
#include "protocol/messages/ls/army_building.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelInternalAffarisBuild,
      nodes(BuildingNum, QueueNum, WaitNum, WaitTime, CmdList, WaitList, BuildingList, ConsumeList, TabTree, SortOption,
            ProductItem),
      clicks(OnBuyQueueClick), controllers(UnlockSlot, HasCost, HaveCity));

Ref<PanelInternalAffarisBuild> PanelInternalAffarisBuild::_instance;

static bool IsOurs(const MapObjId& id)
{
    return ActorKind::IsMyId(id.owner) || ActorKind::IsMyGangId(id.owner);
}

void PanelInternalAffarisBuild::OnCreate()
{
    Listen<BuildCityListRep>(&PanelInternalAffarisBuild::OnCityList);
    Listen<BuildListInfoRes>(&PanelInternalAffarisBuild::OnBuildingListRes);
    Listen<InternalAffairsRequestRes>(&PanelInternalAffarisBuild::OnAffairsDone);
    Listen<RequestRes>(&PanelInternalAffarisBuild::OnRequestRes);
    Listen<LobbySynPoolRep>(&PanelInternalAffarisBuild::OnLobbySynPoolRep);
    const auto refresh = [this](const auto&...) { RefreshSoon(); };
    SocketWorker::Listeners(CancelProcessRes::PROTOCOL_TYPE).Add(this, refresh);
    SocketWorker::Listeners(BuySuccessRes::PROTOCOL_TYPE).Add(this, refresh);
    CommonInfoManager::Instance()->OnAffarisBuildPadChange.Add(this, refresh);
    CommandManager::Instance()->OnCommandConfirm.Add(this, refresh);
    PayManager::PurchaseArrived().Add(this, refresh); // it may be another place in the queue
    ActorManager::Instance()->OnActorMoveToEnter.Add(this, [this](const Actor& actor) {
        if (actor.IsBuilding() && IsOurs(actor.Id())) RefreshSoon();
    });
    ActorManager::Instance()->OnGone.Add(this, [this](const std::vector<MapObjId>& gone) {
        if (std::ranges::any_of(gone, IsOurs)) RefreshSoon();
    });
}

void PanelInternalAffarisBuild::OnEnable()
{
    _instance = this;
    CommandManager::Instance()->StopCurrentCommand();
    Ask<BuildCityListReq, BuildCityListRep>(this, {}, [](const auto&) {});
    if (_selectTab2.info) AskForBuildings();
}

// Their listener takes what comes, here and in the popups above.
void PanelInternalAffarisBuild::AskForBuildings()
{
    isStale = true;
    Ask<BuildListInfoReq, BuildListInfoRes>(this, {.id = _selectTab2.info->id}, [](const auto&) {});
}

void PanelInternalAffarisBuild::OnDisable()
{
    _instance = nullptr;
}

static std::string OrderKey()
{
    return fmt::format("AffarisBuild_OrderType{}", Session::RoleId());
}

void PanelInternalAffarisBuild::Start()
{
    TabTree->draw = [this](const ui::Tree::Branch& branch, ui::Component& row) { RenderTabTreeNode(branch, row); };
    TabTree->onItemClick.Add(this, &PanelInternalAffarisBuild::OnTabClick);
    _curOrderType =
        Preferences::GetInt(OrderKey()) == CentreBuildings::Type ? CentreBuildings::Type : CentreBuildings::Common;
    SortOption->SetSelectedIndex(_curOrderType);
    SortOption->onChoose.Add(this, &PanelInternalAffarisBuild::OnSortTypeChangeClick);
    SetStart();
    if (_cityData) UpdateTab();
}

const CurrBuildInfo* PanelInternalAffarisBuild::Find(const MapObjId& id)
{
    const auto* known = _instance && _instance->_list ? _instance->_list->currBuildInfoMap.Get(id) : nullptr;
    return known ? known->get() : nullptr;
}

// --- News

void PanelInternalAffarisBuild::RefreshSoon()
{
    if (IsActive() && !refresh.IsRunning()) refresh = StartRoutine(Refresh());
}

Routine PanelInternalAffarisBuild::Refresh()
{
    constexpr double Least = 1, Delay = 0.5; // seconds
    co_await Seconds(std::max(Delay, lastRefresh + Least - Clock::Now()));
    co_await Until([] { return UIManager::Instance()->PopupNum() <= 1; });
    lastRefresh = Clock::Now();
    SocketWorker::Instance()->SendProtocol<BuildCityListReq>({});
    if (_selectTab2.info) SocketWorker::Instance()->SendProtocol<BuildListInfoReq>({.id = _selectTab2.info->id});
}

void PanelInternalAffarisBuild::OnAffairsDone(const InternalAffairsRequestRes::Data& result)
{
    if (result.code == 0) RefreshSoon();
}

// What the question itself brings about must not lead to the next one.
void PanelInternalAffarisBuild::OnRequestRes(const RequestRes::Data& result)
{
    if (IsActive() && _lastErrCode.insert(result.ret).second) RefreshSoon();
}

void PanelInternalAffarisBuild::OnLobbySynPoolRep(const LobbySynPoolRep::Data& news)
{
    constexpr int32_t GemsChanged = 21;
    const uint8_t* changed = news.remindMap.Get(GemsChanged);
    if (changed && *changed) GameUtils::SynPlayerGem();
}

// --- The buildings of a centre

// A late reply may tell of the centre that was selected before.
void PanelInternalAffarisBuild::OnBuildingListRes(const Shared<BuildListInfoRes::Data>& reply)
{
    if (!_selectTab2.info || !reply->currBuildInfoMap.Get(_selectTab2.info->id)) return;
    if (!std::exchange(isStale, false) && qvio::ToBytes(*_list) == qvio::ToBytes(*reply)) return;
    _list = reply;
    UpdateBuildingList();
}

void PanelInternalAffarisBuild::OnSortTypeChangeClick(ui::Event&)
{
    _curOrderType = static_cast<CentreBuildings::OrderType>(SortOption->GetSelectedIndex());
    Preferences::SetInt(OrderKey(), _curOrderType);
    if (_list && !isStale) UpdateBuildingList();
}

void PanelInternalAffarisBuild::UpdateBuildingList()
{
    _buildings = CentreBuildings(_list, _selectTab2.info->id, _selectTab2.land);
    const std::vector<BuildId> rows = _buildings.Rows(_curOrderType);
    const auto isChosen = [this](const BuildId& row) {
        return (_curSelectBuild._mapInfo || _curSelectBuild._buidInfo) && row.IsSame(_curSelectBuild);
    };
    auto chosen = std::ranges::find_if(rows, isChosen);
    if (chosen == rows.end())
        chosen = std::ranges::find_if(rows, [](const BuildId& row) { return bool(row._mapInfo); });
    _curSelectBuild = chosen == rows.end() ? BuildId() : *chosen;

    BuildingNum->SetText(fmt::format("{}/{}", _list->currBuildInfoMap.size(), rows.size()));
    UpdateQueues();
    UpdateWaitQueue();
    SkeinTools::SetGListData<PanelAffarisBuildItem>(
        BuildingList, rows, [&](PanelAffarisBuildItem& item, const BuildId& row, int32_t) {
            item.SetData(row, _buildings, row._mapInfo ? GetQueueState(*row._mapInfo) : "", isChosen(row),
                         [this, row] { OnBuildingItemClick(row); });
        });
    UpdateOperation();
}

std::string PanelInternalAffarisBuild::GetQueueState(const CurrBuildInfo& building) const
{
    const auto busy = _buildings.GetCurrBuildInfoList();
    if (std::ranges::any_of(busy, [&](const auto& each) { return each->mapObjId == building.mapObjId; }))
        return PanelAffarisBuildQueueItem::WorkText(building.currState.type, building.weapType);
    const bool waits =
        std::ranges::any_of(_list->waitQueue, [&](const auto& work) { return work->mapObjId == building.mapObjId; });
    return waits ? Localization::Get("AFFAIRS_WAITS") : "";
}

void PanelInternalAffarisBuild::OnBuildingItemClick(const BuildId& row)
{
    _curSelectBuild = row;
    UpdateOperation();
}

// --- What can be done with the selected one

int32_t PanelInternalAffarisBuild::ChosenToBuild() const
{
    return _curSelectBuild._buidInfo ? _curSelectBuild._buidInfo->type : 0;
}

static PickInfo PickOf(const CurrBuildInfo& building)
{
    PickInfo pick =
        PickInfo::OfRecord(building.mapObjId, building.name(), building.weapType, building.state, building.pos);
    pick._gangId = building.gangId;
    pick._campId = building.campId;
    return pick;
}

// Commands are meant for what is selected on the map. What is not built yet belongs to its centre.
void PanelInternalAffarisBuild::UpdateOperation()
{
    const bool isNew = bool(_curSelectBuild._buidInfo);
    const Shared<CurrBuildInfo>& building = isNew ? _buildings.Centre() : _curSelectBuild._mapInfo;
    if (!building) return ShowCommands({});
    const PickInfo pick = PickOf(*building);
    const PickInfo* selected = Selector::Instance()->ActiveSelection();
    if (!selected || selected->_id != pick._id || selected->_state != pick._state)
        Selector::Instance()->SetSingleSelection(pick);

    if (isNew || building->level == 0)
        ShowCommands({Config<TCommandType>().Get(CommandId::Construct)});
    else
        ShowCommands(CommandManager::Instance()->GetInternalAffairsCommandsSorted(pick)._commands);
}

void PanelInternalAffarisBuild::ShowCommands(const std::vector<const CommandType*>& commands)
{
    // What is pressed just now stays.
    if (_commands != commands) {
        _commands = commands;
        CmdList->ReturnItems();
        for (const CommandType* command : commands) {
            if (!command || !CommandManager::Instance()->Commands().contains(command->id)) continue;
            const auto button = SkeinManager::GListAddItemFromPool<PanelCommandsItem>(CmdList);
            button->Panel->SetName(std::to_string(command->id)); // for the tutorial
            button->SetData(*command, false, !_curSelectBuild._buidInfo);
        }
    }
    ConsumeList->ReturnItems();
    const bool isForSale = std::ranges::any_of(commands, [](const CommandType* command) {
        return command && (command->id == CommandId::UpgradeBuilding || command->id == CommandId::Construct);
    });
    if (isForSale && !_buildings.IsAtMaxLevel(_curSelectBuild))
        for (const auto& [goods, count, isEnough] : _buildings.CostsOf(_curSelectBuild))
            PanelConsumeItem::Add(ConsumeList, goods, std::to_string(count), isEnough);
    SetPage("HasCost", ConsumeList->CountChildren() > 0);
}

// --- Queues

void PanelInternalAffarisBuild::UpdateQueues()
{
    const auto busy = _buildings.GetCurrBuildInfoList();
    SkeinManager::AddComponentScript<PanelAffarisBuildQueueItem>(ProductItem)
        ->SetData(busy.empty() ? nullptr : busy.front(), _buildings.SpecialCityRuleId, [this] { RefreshSoon(); });
    // Only the first has a countdown that tells when it is done.
    nextEnd.Stop();
    if (busy.size() > 1) {
        const auto end = (*std::ranges::min_element(busy, {}, [](const auto& building) {
                             return building->currState.restTime;
                         }))->currState.restTime;
        const auto left = static_cast<double>(end - ServerClock::Now()) / 1000;
        nextEnd = After(std::max(left, 1.0), [this] { RefreshSoon(); });
    }
    const int32_t total = CommonInfoManager::GetCurBattleHaveQueueNum(_selectTab2.info->weapType);
    QueueNum->SetText(fmt::format("{}/{}", std::max(total - static_cast<int32_t>(busy.size()), 0), total));
}

void PanelInternalAffarisBuild::UpdateWaitQueue()
{
    constexpr int32_t Most = 50;
    constexpr int64_t ForEver = -1;
    const int64_t end = _list->queueEndTime;
    const bool isGang = ActorKind::IsMyGangId(_selectTab2.info->id.owner);
    const bool isRunning = end > ServerClock::Now();
    SetPage("UnlockSlot", isGang ? _list->gangIsHasQueue == 1 : end == ForEver || isRunning);
    if (isRunning && !isGang) {
        Countdown::Show(WaitTime, end, [this] { RefreshSoon(); });
    } else {
        Countdown::Stop(WaitTime);
        WaitTime->SetText(end == ForEver ? Localization::Get("AFFARISBUILD_PERMANENT") : "");
    }

    std::vector<Shared<WaitQueueBean>> places = _list->waitQueue;
    const int32_t most = std::clamp(_list->queueMax, 0, Most);
    WaitNum->SetText(fmt::format("{}/{}", std::min<size_t>(places.size(), most), most));
    places.resize(most);
    SkeinTools::SetGListData<PanelAffarisBuildWaitItem>(
        WaitList, places, [this](PanelAffarisBuildWaitItem& item, const auto& work, int32_t index) {
            item.SetData(work, [this, index] { DeleteWaiting(index); });
        });
}

void PanelInternalAffarisBuild::DeleteWaiting(int32_t index)
{
    const MapObjId centre = _buildings.Centre()->mapObjId;
    Ask<BuildDelQueueReq, BuildDelQueueRep>(
        this, {.centerBuildingId = centre, .type = _list->waitQueue[index]->type, .index = index},
        [this, centre](const BuildDelQueueRep::Data& reply) {
            const auto& shown = _buildings.Centre();
            if (isStale || !shown || shown->mapObjId != centre) return;
            _list->waitQueue = reply.waitQueue;
            UpdateBuildingList();
        });
    ActorManager::Instance()->RequestBuildingStateUpdate();
}

void PanelInternalAffarisBuild::OnBuyQueueClick(ui::Event&)
{
    UIManager::Instance()->OpenPanel("PanelAffairBuyQueue");
}
