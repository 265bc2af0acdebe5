/*
 * Shows the buildings and the work of the centre selected in the tree. Showing the page or
 * selecting a centre sends a request, the reply is kept in _list, and UpdateBuildingList derives
 * the rows, both queues and the commands for the chosen row from it. Between a new selection and
 * its reply _isStale is set: _list is then still that of the former centre and must be neither
 * redrawn nor changed. News and the end of work or of a rented queue lead to quiet requests that
 * take the same path.
 */
#include "client/battle/affairs/PanelInternalAffarisBuild.h"

#include "client/battle/affairs/AffairsNews.h"
#include "client/battle/affairs/CentreTree.h"
#include "client/battle/affairs/CommonInfoManager.h"
#include "client/battle/affairs/PanelAffarisBuildItem.h"
#include "client/battle/affairs/PanelAffarisBuildQueueItem.h"
#include "client/battle/affairs/PanelAffarisBuildWaitItem.h"
#include "client/battle/objects/ActorManager.h"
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
    PayManager::Instance()->RequestProducts();
}

void PanelInternalAffarisBuild::OnEnable()
{
    // Set only while the page is enabled, so Find and Instance answer none once it is hidden.
    _instance = this;
    CommandManager::Instance()->StopCurrentCommand();
    AskToShow<BuildCityListReq, BuildCityListRep>(this);
    // Start makes the tree, so there may be none yet; the first list is then asked for by
    // OnCentreSelected.
    if (_centres && _centres->Selected()) AskForBuildings();
}

void PanelInternalAffarisBuild::OnDisable()
{
    _instance = nullptr;
}

static std::string OrderKey()
{
    // The role is part of the key, so each role on a device keeps its own order.
    return fmt::format("AffarisBuild_OrderType{}", Session::RoleId());
}

void PanelInternalAffarisBuild::Start()
{
    _news = Owner().Add<AffairsNews>();
    _news->OnNews.Add(this, &PanelInternalAffarisBuild::AskAgain);
    _centres = TabTree->Owner().Add<CentreTree>();
    _centres->OnSelect.Add(this, &PanelInternalAffarisBuild::OnCentreSelected);
    // A stored number other than Type counts as Common, so an odd value can't reach the box.
    _curOrderType =
        Preferences::GetInt(OrderKey()) == CentreBuildings::Type ? CentreBuildings::Type : CentreBuildings::Common;
    // The values of OrderType double as positions in the box, here and when a choice is read back.
    SortOption->SetSelectedIndex(_curOrderType);
    SortOption->onChoose.Add(this, &PanelInternalAffarisBuild::OnSortTypeChangeClick);
    SetStart();
}

const CurrBuildInfo* PanelInternalAffarisBuild::Find(const MapObjId& id)
{
    // The result points into _list and may be gone after the next reply, so callers shouldn't keep
    // it.
    const auto* known = _instance && _instance->_list ? _instance->_list->currBuildInfoMap.Get(id) : nullptr;
    return known ? known->get() : nullptr;
}

void PanelInternalAffarisBuild::OnLobbySynPoolRep(const LobbySynPoolRep::Data& poll)
{
    constexpr int32_t GemsChanged = 21;
    // A missing entry and a zero both mean that there is nothing to fetch.
    const uint8_t* changed = poll.remindMap.Get(GemsChanged);
    if (changed && *changed) GameUtils::SynPlayerGem();
}

// --- The buildings of a centre

// The cities come first: of one that has been lost the server tells nothing more.
void PanelInternalAffarisBuild::AskAgain()
{
    // The selection is read inside the callback because it may change while the city list is on
    // its way.
    AskQuietly<BuildCityListReq, BuildCityListRep>(this, {}, [this](const auto&) {
        if (_centres->Selected())
            AskQuietly<BuildListInfoReq, BuildListInfoRes>(this, {.id = _centres->Selected()->info->id});
    });
}

void PanelInternalAffarisBuild::OnCentreSelected()
{
    SetPage("HaveCity", bool(_centres->Selected()));
    _isStale = true;
    const auto* centre = _centres->Selected();
    // Selecting the same centre again keeps the chosen row; with another centre, or none, the
    // choice would point at a building that isn't listed.
    if (!centre || !_buildings.Centre() || _buildings.Centre()->mapObjId != centre->info->id) _curSelectBuild = {};
    if (centre) {
        AskForBuildings();
        return AskQuietly<BuildCityListReq, BuildCityListRep>(this);
    }
    // With the list gone too, Buildings and Find answer none instead of telling of the former
    // centre.
    _list = nullptr;
    _buildings = {};
}

void PanelInternalAffarisBuild::AskForBuildings()
{
    AskToShow<BuildListInfoReq, BuildListInfoRes>(this, {.id = _centres->Selected()->info->id});
}

// A late reply may tell of the centre that was selected before.
void PanelInternalAffarisBuild::OnBuildingListRes(const Shared<BuildListInfoRes::Data>& reply)
{
    const auto* centre = _centres ? _centres->Selected() : nullptr;
    // A centre is an entry in its own map of buildings, so a reply without the selected id belongs
    // to another centre.
    if (!centre || !reply->currBuildInfoMap.Get(centre->info->id)) return;
    _isStale = false;
    _list = reply;
    UpdateBuildingList();
}

void PanelInternalAffarisBuild::OnSortTypeChangeClick(ui::Event&)
{
    _curOrderType = static_cast<CentreBuildings::OrderType>(SortOption->GetSelectedIndex());
    Preferences::SetInt(OrderKey(), _curOrderType);
    // While stale, the order is only saved; the reply that is awaited will be drawn with it.
    if (!_isStale) UpdateBuildingList();
}

// Needs a selected centre and a _list that belongs to it; the callers check _isStale or the reply
// before they come here.
void PanelInternalAffarisBuild::UpdateBuildingList()
{
    const CentreTree::Centre& centre = *_centres->Selected();
    _buildings = CentreBuildings(_list, centre.info->id, centre.land);
    const std::vector<BuildRow> rows = _buildings.Rows(_curOrderType);
    // The player's choice survives a refresh if its row is still there and isn't locked. Otherwise
    // the first row with a building is taken, and if there is none, an empty row.
    auto chosen = std::ranges::find_if(rows, [this](const BuildRow& row) {
        return _curSelectBuild && row.IsSame(_curSelectBuild) && !row.IsLocked();
    });
    if (chosen == rows.end())
        chosen = std::ranges::find_if(rows, [](const BuildRow& row) { return bool(row.building); });

    BuildingNum->SetText(fmt::format("{}/{}", _list->currBuildInfoMap.size(), rows.size()));
    UpdateQueues();
    UpdateWaitQueue();
    SkeinTools::SetGListData<PanelAffarisBuildItem>(
        BuildingList, rows, [&](PanelAffarisBuildItem& item, const BuildRow& row, int32_t index) {
            // With nothing chosen the difference is rows.size(), which no index reaches, so no
            // item is marked. The row is captured by value because rows ends with this method,
            // long before a click.
            item.SetData(row, _buildings, index == chosen - rows.begin(), [this, row] { Choose(row); });
        });
    Choose(chosen == rows.end() ? BuildRow() : *chosen);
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
    // Three cases: a building of level 1 or more gets its own commands, one of level 0 gets those
    // for construction, and a row without a building gets them in the name of the centre. An empty
    // row clears the list even though a centre exists, which is why the row is tested as well.
    if (building && building->level > 0)
        _commands.Show(CmdList, PickOf(*building));
    else if (const auto& site = building ? building : _buildings.Centre(); site && _curSelectBuild)
        _commands.ShowConstruct(CmdList, PickOf(*site));
    else
        _commands.Clear(CmdList);

    const bool isForSale = _commands.AreForSale() && !_curSelectBuild.isAtMaxLevel;
    ShowCosts(ConsumeList, isForSale ? _curSelectBuild.costs : std::vector<ConsumeData>());
    // Counts what ShowCosts has just put into the list, so it has to come after it.
    SetPage("HasCost", ConsumeList->CountChildren() > 0);
}

// --- Queues

void PanelInternalAffarisBuild::UpdateQueues()
{
    const auto busy = _buildings.GetCurrBuildInfoList();
    SkeinManager::AddComponentScript<PanelAffarisBuildQueueItem>(ProductItem)
        ->SetData(busy.empty() ? nullptr : busy.front(), _buildings.SpecialCityRuleId);
    // Nobody tells when something is done.
    constexpr int64_t Never = std::numeric_limits<int64_t>::max();
    const int64_t now = ServerClock::Now();
    int64_t next = Never;
    // Looks for the earliest end still ahead. Ends already past are skipped, since a timer for
    // them would fire at once and ask again and again. With now at 10000 and ends at 9000, 14500
    // and 30000, next is 14500 and the timer runs 4.5 seconds.
    for (const auto& building : _buildings.All())
        if (building->currState.type != 0 && building->currState.restTime > now)
            next = std::min(next, building->currState.restTime);
    // Stopped even when no work is left, or the timer for earlier work would still fire.
    _nextEnd.Stop();
    if (next != Never) _nextEnd = After(static_cast<double>(next - now) / 1000, [this] { _news->RefreshSoon(); });
    const int32_t total = CommonInfoManager::GetCurBattleHaveQueueNum(_centres->Selected()->info->weapType);
    // Free queues over all queues: 1 busy of 3 gives 2/3, and more busy than there are gives 0,
    // not a negative number.
    QueueNum->SetText(fmt::format("{}/{}", std::max(total - static_cast<int32_t>(busy.size()), 0), total));
}

void PanelInternalAffarisBuild::UpdateWaitQueue()
{
    constexpr int32_t Most = 50;
    constexpr int64_t ForEver = -1;
    const int64_t end = _list->queueEndTime;
    const bool isGang = ActorKind::IsMyGangId(_centres->Selected()->info->id.owner);
    const bool isRunning = end > ServerClock::Now();
    // For a centre of the player's gang a flag decides; otherwise the queue is open for ever (-1)
    // or until an end that is still ahead.
    SetPage("UnlockSlot", isGang ? _list->gangIsHasQueue == 1 : end == ForEver || isRunning);
    if (isRunning && !isGang) {
        Countdown::Show(WaitTime, end, [this] { _news->RefreshSoon(); });
    } else {
        // A countdown from an earlier update may still be writing to this text, so it is stopped
        // before the text is set.
        Countdown::Stop(WaitTime);
        WaitTime->SetText(end == ForEver ? Localization::Get("AFFARISBUILD_PERMANENT") : "");
    }

    // A copy, because it is padded below with empty places, while _list must keep the real queue
    // for DeleteWaiting. With 3 works and a limit of 5 the text is 3/5 and the last two items get
    // null.
    std::vector<Shared<WaitQueueBean>> places = _list->waitQueue;
    // Keeps a negative limit from becoming a huge size in resize, and caps the number of items.
    const int32_t most = std::clamp(_list->queueMax, 0, Most);
    WaitNum->SetText(fmt::format("{}/{}", std::min<size_t>(places.size(), most), most));
    places.resize(most);
    SkeinTools::SetGListData<PanelAffarisBuildWaitItem>(
        WaitList, places, [this](PanelAffarisBuildWaitItem& item, const auto& work, int32_t index) {
            item.SetData(work, [this, index] { DeleteWaiting(index); });
        });
}

// The index is a place in _list->waitQueue and has to hold work, because its type is read from
// there for the request.
void PanelInternalAffarisBuild::DeleteWaiting(int32_t index)
{
    Ask<BuildDelQueueReq, BuildDelQueueRep>(
        this,
        {.centerBuildingId = _buildings.Centre()->mapObjId, .type = _list->waitQueue[index]->type, .index = index},
        [this](const BuildDelQueueRep::Data& reply) {
            // Another centre has been selected meanwhile: this queue isn't its own, and its list
            // is already on the way.
            if (_isStale) return;
            _list->waitQueue = reply.waitQueue;
            UpdateBuildingList();
        });
    ActorManager::Instance()->RequestBuildingStateUpdate();
}

void PanelInternalAffarisBuild::OnBuyQueueClick(ui::Event&)
{
    UIManager::Instance()->OpenPanel("PanelAffairBuyQueue");
}
