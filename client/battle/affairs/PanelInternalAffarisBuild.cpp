#include "client/battle/affairs/PanelInternalAffarisBuild.h"

#include "client/battle/affairs/AffairsNews.h"
#include "client/battle/affairs/CentreTree.h"
#include "client/battle/affairs/CommonInfoManager.h"
#include "client/battle/affairs/PanelAffarisBuildItem.h"
#include "client/battle/affairs/PanelAffarisBuildQueueItem.h"
#include "client/battle/affairs/PanelAffarisBuildWaitItem.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/FollowStock.h"
#include "client/battle/select/CommandId.h"
#include "client/battle/select/CommandManager.h"
#include "client/battle/select/Selector.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/shop/pay/PayManager.h"
#include "client/ui/Countdown.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/Costs.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "engine/device/Preferences.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>

PANEL(PanelInternalAffarisBuild,
      nodes(BuildingNum, QueueNum, WaitNum, WaitTime, CmdList, WaitList, BuildingList, ConsumeList, TabTree, SortOption,
            ProductItem),
      clicks(OnBuyQueueClick), controllers(UnlockSlot, HasCost, HaveCity));

Ref<PanelInternalAffarisBuild> PanelInternalAffarisBuild::_instance;

void PanelInternalAffarisBuild::OnCreate()
{
    Listen<BuildListInfoRes>(&PanelInternalAffarisBuild::OnBuildingListRes);
    Listen<LobbySynPoolRep>(&PanelInternalAffarisBuild::OnLobbySynPoolRep);
    Listen<BubbleEventOprateRes>(&PanelInternalAffarisBuild::OnBubbleEventOprateRes);
}

// Here and below, what was selected may be his no longer: if its buildings were asked for, he would read a refusal.
void PanelInternalAffarisBuild::OnEnable()
{
    _instance = this;
    CommandManager::Instance()->StopCurrentCommand();
    AskToShow<BuildCityListReq, BuildCityListRep>(this, {}, [this](const auto&) {
        if (_centres && _centres->Selected()) AskForBuildings();
    });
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
    _news = Owner().Add<AffairsNews>();
    _news->OnNews.Add(this, &PanelInternalAffarisBuild::AskAgain);
    _centres = TabTree->Owner().Add<CentreTree>();
    _centres->OnSelect.Add(this, &PanelInternalAffarisBuild::OnCentreSelected);
    FollowUntilLost(*this, [this] { return _centres->Selected() ? _centres->Selected()->info->id : MapObjId(); });
    _curOrderType =
        Preferences::GetInt(OrderKey()) == CentreBuildings::Type ? CentreBuildings::Type : CentreBuildings::Common;
    SortOption->SetSelectedIndex(_curOrderType);
    SortOption->onChoose.Add(this, &PanelInternalAffarisBuild::OnSortTypeChangeClick);
    SetStart();
}

const CurrBuildInfo* PanelInternalAffarisBuild::Find(const MapObjId& id)
{
    const auto* known = _instance && _instance->_list ? _instance->_list->currBuildInfoMap.Get(id) : nullptr;
    return known ? known->get() : nullptr;
}

void PanelInternalAffarisBuild::OnLobbySynPoolRep(const LobbySynPoolRep::Data& poll)
{
    constexpr int32_t GemsChanged = 21;
    const uint8_t* changed = poll.remindMap.Get(GemsChanged);
    if (changed && *changed) GameUtils::SynPlayerGem();
}

// The new capital can't become it once more.
void PanelInternalAffarisBuild::OnBubbleEventOprateRes(const BubbleEventOprateRes::Data& reply)
{
    if (IsActive() && reply.bubble.type == BubbleEvent::Type_MoveCapital) UpdateOperation();
}

// --- The buildings of a centre

// The player doesn't wait for news.
void PanelInternalAffarisBuild::AskAgain()
{
    AskQuietly<BuildCityListReq, BuildCityListRep>(this, {}, [this](const auto&) {
        if (_centres->Selected())
            AskQuietly<BuildListInfoReq, BuildListInfoRes>(this, {.id = _centres->Selected()->info->id});
    });
}

void PanelInternalAffarisBuild::OnCentreSelected()
{
    SetPage("HaveCity", bool(_centres->Selected()));
    _curSelectBuild = {};
    if (_centres->Selected()) return AskForBuildings();
    _list = nullptr;
    _buildings = {};
}

// Their listener takes what comes, here and in the popups above.
void PanelInternalAffarisBuild::AskForBuildings()
{
    _isStale = true;
    AskToShow<BuildListInfoReq, BuildListInfoRes>(this, {.id = _centres->Selected()->info->id});
}

// A late reply may tell of the centre that was selected before.
void PanelInternalAffarisBuild::OnBuildingListRes(const Shared<BuildListInfoRes::Data>& reply)
{
    const auto* centre = _centres ? _centres->Selected() : nullptr;
    if (!centre || !reply->currBuildInfoMap.Get(centre->info->id)) return;
    if (!std::exchange(_isStale, false) && qvio::ToBytes(*_list) == qvio::ToBytes(*reply)) return;
    if (_list && reply->waitQueue.size() < _list->waitQueue.size()) _toRead.Begin(); // the next ones have moved up
    _list = reply;
    UpdateBuildingList();
}

void PanelInternalAffarisBuild::OnSortTypeChangeClick(ui::Event&)
{
    _curOrderType = static_cast<CentreBuildings::OrderType>(SortOption->GetSelectedIndex());
    Preferences::SetInt(OrderKey(), _curOrderType);
    if (_list && !_isStale) UpdateBuildingList();
}

static bool HaveMoved(const std::vector<BuildRow>& before, const std::vector<BuildRow>& now)
{
    const auto [old, other] = std::ranges::mismatch(before, now, &BuildRow::IsSame);
    return old != before.end() && other != now.end();
}

void PanelInternalAffarisBuild::UpdateBuildingList()
{
    const CentreTree::Centre& centre = *_centres->Selected();
    const bool isKnown = _buildings.Centre() && _buildings.Centre()->mapObjId == centre.info->id;
    const std::vector<BuildRow> before = isKnown ? _buildings.Rows(_curOrderType) : std::vector<BuildRow>();
    _buildings = CentreBuildings(_list, centre.info->id, centre.land);
    const std::vector<BuildRow> rows = _buildings.Rows(_curOrderType);
    if (HaveMoved(before, rows)) _toReadRows.Begin(); // what the player has just built stands above them
    auto chosen = std::ranges::find_if(rows, [this](const BuildRow& row) {
        return _curSelectBuild && row.IsSame(_curSelectBuild) && !row.IsLocked();
    });
    // What is gone gives way to a building without work: "Cancel" would look as before, and its question names none.
    const bool isGone = bool(_curSelectBuild.building);
    if (chosen == rows.end())
        chosen = std::ranges::find_if(rows, [isGone](const BuildRow& row) {
            return row.building && (!isGone || row.building->currState.type == 0);
        });

    BuildingNum->SetText(fmt::format("{}/{}", _list->currBuildInfoMap.size(), _buildings.Most()));
    UpdateQueues();
    UpdateWaitQueue();
    SkeinTools::SetGListData<PanelAffarisBuildItem>(
        BuildingList, rows, [&](PanelAffarisBuildItem& item, const BuildRow& row, int32_t index) {
            item.SetData(row, _buildings, index == chosen - rows.begin(), [this, row] { OnRowTapped(row); });
        });
    Choose(chosen == rows.end() ? BuildRow() : *chosen);
}

void PanelInternalAffarisBuild::OnRowTapped(const BuildRow& row)
{
    if (_toReadRows.IsOver()) return Choose(row);
    After(0, [this] { // it has marked itself
        if (_list && !_isStale) UpdateBuildingList();
    });
}

void PanelInternalAffarisBuild::Choose(const BuildRow& row)
{
    _curSelectBuild = row;
    UpdateOperation();
}

// --- What can be done with the chosen one

static PickInfo PickOf(const CurrBuildInfo& building)
{
    PickInfo pick =
        PickInfo::OfRecord(building.mapObjId, building.name(), building.weapType, building.state, building.pos);
    pick._gangId = building.gangId;
    pick._campId = building.campId;
    return pick;
}

// What is not built yet belongs to its centre.
void PanelInternalAffarisBuild::UpdateOperation()
{
    const Shared<CurrBuildInfo>& building = _curSelectBuild.building;
    if (building && building->level > 0)
        _commands.Show(CmdList, PickOf(*building));
    else if (const auto& site = building ? building : _buildings.Centre(); site && _curSelectBuild)
        _commands.ShowConstruct(CmdList, PickOf(*site));
    else
        _commands.Clear(CmdList);

    const bool isForSale = _commands.AreForSale() && !_curSelectBuild.isAtMaxLevel;
    ShowCosts(ConsumeList, isForSale ? _curSelectBuild.costs : std::vector<ConsumeData>());
    SetPage("HasCost", ConsumeList->CountChildren() > 0);
}

// --- Queues

void PanelInternalAffarisBuild::UpdateQueues()
{
    const auto busy = _buildings.GetCurrBuildInfoList();
    SkeinManager::AddComponentScript<PanelAffarisBuildQueueItem>(ProductItem)
        ->SetData(busy.empty() ? nullptr : busy.front(), _buildings.SpecialCityRuleId,
                  [this] { _news->RefreshSoon(); });
    // Only the first has a countdown that tells when it is done. Repairs have none.
    constexpr int64_t Never = std::numeric_limits<int64_t>::max();
    int64_t next = Never;
    for (const auto& building : _buildings.All())
        if (building->currState.type != 0 && (busy.empty() || building != busy.front()))
            next = std::min(next, building->currState.restTime);
    _nextEnd.Stop();
    if (next != Never) {
        const auto left = static_cast<double>(next - ServerClock::Now()) / 1000;
        _nextEnd = After(std::max(left, 1.0), [this] { _news->RefreshSoon(); });
    }
    const int32_t total = CommonInfoManager::GetCurBattleHaveQueueNum(_centres->Selected()->info->weapType);
    QueueNum->SetText(fmt::format("{}/{}", std::max(total - static_cast<int32_t>(busy.size()), 0), total));
}

void PanelInternalAffarisBuild::UpdateWaitQueue()
{
    constexpr int32_t Most = 50;
    constexpr int64_t ForEver = -1;
    const int64_t end = _list->queueEndTime;
    const bool isGang = ActorKind::IsMyGangId(_centres->Selected()->info->id.owner);
    const bool isRunning = end > ServerClock::Now();
    const bool hasMore = isGang ? _list->gangIsHasQueue == 1 : end == ForEver || isRunning;
    SetPage("UnlockSlot", hasMore ? "on" : isGang ? "notForSale" : "off"); // what players buy is for their own cities
    if (isRunning && !isGang) {
        Countdown::Show(WaitTime, end, [this] { _news->RefreshSoon(); });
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

// The next one has begun, though the list doesn't say so yet: the server would take another one out.
static bool HasJustEnded(const Shared<CurrBuildInfo>& building)
{
    constexpr int64_t Late = 10'000; // then nothing will come of it
    const int64_t since = ServerClock::Now() - building->currState.restTime;
    return since >= 0 && since < Late;
}

void PanelInternalAffarisBuild::DeleteWaiting(int32_t index)
{
    if (!_toRead.IsOver() || std::ranges::any_of(_buildings.GetCurrBuildInfoList(), HasJustEnded)) return;
    const MapObjId centre = _buildings.Centre()->mapObjId;
    Ask<BuildDelQueueReq, BuildDelQueueRep>(
        this, {.centerBuildingId = centre, .type = _list->waitQueue[index]->type, .index = index},
        [this, centre](const BuildDelQueueRep::Data& reply) {
            const auto& shown = _buildings.Centre();
            if (_isStale || !shown || shown->mapObjId != centre) return;
            _list->waitQueue = reply.waitQueue;
            _toRead.Begin(); // the next ones have moved up
            UpdateBuildingList();
        });
    ActorManager::Instance()->RequestBuildingStateUpdate();
}

void PanelInternalAffarisBuild::OnBuyQueueClick(ui::Event&)
{
    UIManager::Instance()->OpenPanel("PanelAffairBuyQueue");
}
