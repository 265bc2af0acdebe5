/*
 * Runs the weapon window of a factory: its queue, the list of what it can make and the unlocking
 * of weapons. RequestQueue asks for everything at once, and OnManufactureInfoRes keeps the reply
 * in _data, from which queue, stocks, conditions and build costs are read. UpdateQueue hands the
 * queue to the base, while UpdateView and a change of tab rebuild the items. The items call back
 * for costs, building and unlocking; after an unlock or research a new request brings the changed
 * conditions.
 */
#include "client/battle/production/PanelProductMain.h"

#include "client/battle/production/PanelProductItem.h"
#include "client/battle/select/Selector.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/reports/Monitor.h"
#include "client/technology/TroopSkinManager.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/boxes/ConsumeData.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/GoodType.h"
#include "config/tables/Lists.h"
#include "config/tables/building.h"
#include "config/tables/goods.h"
#include "config/tables/weapon.h"
#include "protocol/messages/lobby/gang_tech.h"
#include "toolkit/design/Format.h"

#include <algorithm>

PANEL(PanelProductMain,
      nodes(TabCom, TitleResourceCom, GItemList, QueueList, CountValueLabel, TotalTimeValueLabel, WorkingLoader),
      clicks(OnCloseClick, OnAllQuickBtnClick),
      controllers(MoreIcon_State, WorkState_Change, Queue_IsShow, IsShow_FinishBtn, IsEmpty));

void PanelProductMain::OnCreate()
{
    FactoryQueue::OnCreate();
    // Together with the battle's id this picks the rows that tell which level unlocks a weapon.
    // GetNeedFactoryLevel fills its table once, so the type must be known before.
    if (const PickInfo* selected = Selector::Instance()->ActiveSelection()) _factoryType = selected->_weaponType;
    Listen<ManufactureInfoRes>(&PanelProductMain::OnManufactureInfoRes);
    // The research that a weapon needs can be done in the window above.
    SocketWorker::Listeners(LobbyTechInfoLevelUpRep::PROTOCOL_TYPE).Add(this, [this](const auto&) { RequestQueue(); });
}

void PanelProductMain::Start()
{
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    TabCom->GetController("tab")->onChange.Add(this, [this](ui::Event&) {
        // A tab can change before the first reply, when there is nothing to list.
        if (_data) CreateItemList();
    });
    // Last, so that the tab listener is in place before the request goes out.
    FactoryQueue::Start();
}

void PanelProductMain::RequestQueue()
{
    AskToShow<ManufactureInfoReq, ManufactureInfoRes>(this, {.factoryId = _factory});
}

void PanelProductMain::OnManufactureInfoRes(const Shared<ManufactureInfoRes::Data>& reply)
{
    if (reply->factoryId != _factory) return;
    _data = reply;
    UpdateQueue();
}

void PanelProductMain::UpdateView()
{
    FactoryQueue::UpdateView();
    CreateItemList();
    SetPage("IsShow_FinishBtn", CanQuick());
}

int32_t PanelProductMain::curSelectedTab() const
{
    return TabCom->GetController("tab")->GetSelectedIndex();
}

// --- What can be made

bool PanelProductMain::Lacks(const CreateUnitInfo& unit, int32_t kind)
{
    return std::ranges::any_of(unit.conditions,
                               [kind](const auto& each) { return each->type.value == kind && !each->state; });
}

// Ready ones first, then those that are locked, then those that need another building; each as the factory grows.
void PanelProductMain::CreateItemList()
{
    enum EProductType { e_ground, e_air, e_naval }; // pages of "tab"
    const int32_t tab = curSelectedTab();
    // A copy, so sorting leaves the lists in _data as they came. A tab other than air and naval
    // means land.
    std::vector<Shared<CreateUnitInfo>> units = tab == e_air     ? _data->airList
                                                : tab == e_naval ? _data->navyList
                                                                 : _data->amyList;
    std::ranges::sort(units, {}, [this](const Shared<CreateUnitInfo>& unit) {
        // The building outweighs the lock: a weapon that lacks both is in group 2. Within a group,
        // level 2 with id 30 comes before level 3 with id 10, and ids settle equal levels.
        const int32_t group = Lacks(*unit, UnLockType::build) ? 2 : Lacks(*unit, UnLockType::armamentLock) ? 1 : 0;
        return std::tuple(group, GetNeedFactoryLevel(unit->goodsId), unit->goodsId);
    });
    SetPage("IsEmpty", units.empty());
    SkeinTools::SetGListData<PanelProductItem>(
        GItemList, units, [this](PanelProductItem& item, const auto& unit, int32_t) { item.SetData(unit, this); });
}

int32_t PanelProductMain::GetNeedFactoryLevel(int32_t weaponId)
{
    // Filled on the first call, as the sort asks for the same weapons again and again.
    if (_needFactoryLevelDic.empty()) {
        const auto& costs = Config<TBuildingCost>();
        // Levels are read from 1 until one has no row, so a gap ends the reading. A weapon listed
        // at levels 2 and 4 ends up with 4.
        for (int32_t level = 1; const BuildingCost* row = costs.Get({CurrentBattle::Id(), _factoryType, level});
             level++)
            for (const int32_t weapon : config::ReadInts(row->unLock(), ','))
                _needFactoryLevelDic[weapon] = level;
        // Without any rows this keeps the table from staying empty and being read again on every
        // call.
        _needFactoryLevelDic.try_emplace(0, 1);
    }
    const auto found = _needFactoryLevelDic.find(weaponId);
    return found == _needFactoryLevelDic.end() ? 1 : found->second;
}

void PanelProductMain::OnBuild(const CreateUnitInfo& unit)
{
    // Counted in the last reply; at the limit the player is told and nothing is sent.
    if (static_cast<int32_t>(_data->queueinfo.buildList.size()) >= _data->queueinfo.maxQueueCount)
        return Tell("100080");
    Order(unit.goodsId);
    Monitor::ProduceWeapon(unit.goodsId);
}

// --- What it takes

ConsumeData PanelProductMain::CostOf(int32_t goods, int32_t count) const
{
    const int32_t* stock = _data->ress.Get(goods);
    // Money has its own field in the reply; other goods come from ress, where a missing entry
    // means 0.
    return {goods, count, goods == GT_MONEY ? _data->money : stock ? *stock : 0};
}

std::vector<ConsumeData> PanelProductMain::CostsOf(const CreateUnitInfo& unit) const
{
    std::map<int32_t, int32_t> goods{{GT_MONEY, unit.money}};
    // An entry for GT_MONEY in ress would replace unit.money, not add to it.
    for (const auto& [id, count] : unit.ress)
        goods[id] = count;
    constexpr float Inexact = 0.1f;
    // Rounds down but forgives a float just below a whole: 29.95 gives 30, 29.5 gives 29. A time
    // of 0.5 gives 0, and then no time is listed.
    const auto seconds = static_cast<int32_t>(std::floor(unit.time + Inexact));
    std::vector<ConsumeData> costs;
    if (seconds > 0) costs.push_back({.ConsumeCount = seconds});
    for (const auto& [id, count] : goods)
        costs.push_back(CostOf(id, count));
    return costs;
}

std::vector<ConsumeData> PanelProductMain::GetUnlockCost(int32_t weaponId) const
{
    std::vector<ConsumeData> costs;
    const WeaponLockCost* row = Config<TWeaponLockCost>().Get(weaponId);
    if (!row) return costs;
    for (const auto& [goods, count] : row->Goods())
        costs.push_back(CostOf(goods, count));
    return costs;
}

// --- Locked weapons

void PanelProductMain::ShowUnlockConfirmPanel(const CreateUnitInfo& unit)
{
    const Goods* row = GoodsManager::GetGoods(unit.goodsId);
    UIManager::Instance()->ShowConsumeDialog(
        Localization::Get("PRODUCT_UNLOCK"),
        ui::Format(Localization::Get("PRODUCT_UNLOCK_TIP"), {row ? row->name() : ""}), GetUnlockCost(unit.goodsId),
        EShowStyle::e_confirmAndCancel, Localization::Get("MESSAGEBOX_YES"), Localization::Get("MESSAGEBOX_NO"),
        [self = Ref(this), weapon = unit.goodsId] {
            // The panel may be gone when the player answers. The id is a copy, since the reply
            // that holds the unit may be replaced meanwhile.
            if (self) self->SendUnlockReq(weapon);
        });
}

void PanelProductMain::SendUnlockReq(int32_t weapon)
{
    Ask<UnlockWeaponReq, UnlockWeaponRes>(this, {.factoryId = _factory, .weaponId = weapon},
                                          [this](const auto&) { RequestQueue(); });
}

// --- The queue

void PanelProductMain::UpdateQueue()
{
    constexpr float Second = 1000;
    const QueueInfo& queue = _data->queueinfo;
    // This queue is counted in milliseconds: curTotalTime 60000 and curTime 45000 give 60 seconds
    // in whole and 15 passed.
    const float whole = static_cast<float>(queue.curTotalTime) / Second;
    State state{.buildId = _factory,
                .quickType = QuickType::Armament,
                .passTime = whole - static_cast<float>(queue.curTime) / Second,
                .totalTime = static_cast<float>(queue.totalTime) / Second,
                .maxQueueSize = queue.maxQueueCount,
                .connected = queue.disconnect == 1};
    const auto skins = TroopSkinManager::Instance();
    for (const int32_t weapon : queue.buildList) {
        const Goods* row = GoodsManager::GetGoods(weapon);
        state.entries.push_back(
            {.index = static_cast<int32_t>(state.entries.size()),
             .id = weapon,
             .name = row ? row->name() : "",
             .iconName = TroopSkinManager::GetTroopSkinArtPrefixTextureName(weapon, skins->GetTroopCurrSkinID(weapon)),
             .costTime = whole,
             .quickType = QuickType::Armament,
             .hasOtherSkin = skins->IsDiffEffectAndShow(weapon)});
    }
    SetData(std::move(state));
}
