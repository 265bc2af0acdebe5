/*
 * Runs the page on which a factory forms troops. Init remembers the factory and asks for its build
 * list; the reply fills both the rows of troop types and the queue. Orders and cancellations don't
 * change the page themselves: when their answer comes, the list is asked for again and everything
 * is drawn from the new reply. One level holds for all rows, and Choose keeps slider, text, rows
 * and the stored preference in step with it.
 */
#include "client/battle/troops/PanelFormationTroop.h"

#include "client/battle/objects/ActorKind.h"
#include "client/battle/troops/TroopIcon.h"
#include "client/battle/troops/TroopWndManager.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/reports/Monitor.h"
#include "client/technology/TroopSkinManager.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/army.h"
#include "engine/device/Preferences.h"

#include <algorithm>
#include <cmath>

PANEL(PanelFormationTroop,
      nodes(QueueList, CountValueLabel, TotalTimeValueLabel, WorkingLoader, FormationTroopList,
            GSelectedExpandLevelText, GSelectedExpandSlider, GAutoActiveBtn),
      clicks(OnAllQuickBtnClick, OnSubClick, OnAddClick),
      controllers(MoreIcon_State, WorkState_Change, Queue_IsShow, slidingBar_grayed));

// The role is part of the key, so several roles on one device each keep their own level.
static std::string LevelKey()
{
    return "selectedExpand_" + std::to_string(Session::RoleId());
}

void PanelFormationTroop::OnCreate()
{
    QueueBase::OnCreate();
    Listen<BuildListRes>(&PanelFormationTroop::OnBuildListRes);
    Listen<CreateArmyRes>(&PanelFormationTroop::OnOrderRes<CreateArmyRes::Data>);
    Listen<CancelCreateArmyRes>(&PanelFormationTroop::OnOrderRes<CancelCreateArmyRes::Data>);
}

void PanelFormationTroop::Start()
{
    GAutoActiveBtn->onChange.Add(this, &PanelFormationTroop::OnChangeAutoActive);
    GSelectedExpandSlider->onChange.Add(
        this, [this](ui::Event&) { Choose(ToInt(std::ceil(GSelectedExpandSlider->GetValue()))); });
    QueueBase::Start();
}

void PanelFormationTroop::Init(const PickInfo& where)
{
    _factory = where;
    RequestQueue();
}

void PanelFormationTroop::RequestQueue()
{
    AskToShow<BuildListReq, BuildListRes>(this, {.factoryId = _factory._id});
}

// --- What the server tells

void PanelFormationTroop::OnBuildListRes(const Shared<BuildListRes::Data>& reply)
{
    // A late reply for a factory the player has since left must not overwrite the page.
    if (reply->factoryId != _factory._id) return;
    _data = reply;
    const auto* product =
        Config<TArmyBuildingProduct>().Get({CurrentBattle::Id(), _factory._weaponType, _data->factoryLevel});
    // Without a config row for this battle, factory and level, the earlier queue size stays.
    if (product) _maxQueueSize = product->buildQueue;
    GAutoActiveBtn->SetSelected(_data->isAutoActive);
    ShowTypes();
    ShowQueue();
}

// How an order went. What has come of it may not be told with that.
template <class Reply>
void PanelFormationTroop::OnOrderRes(const Reply&)
{
    if (IsActive()) RequestQueue();
}

void PanelFormationTroop::ShowTypes()
{
    _maxExpandLevel = TroopWndManager::GetCurBattleLimitMaxExpandLevel();
    const auto kept = static_cast<int32_t>(Preferences::GetInt(LevelKey()));
    // A stored level outside the present range falls back to 1 and not to the nearest bound: 9
    // with a highest level of 7 gives 1. A preference that was never set should read as 0 and so
    // ends up at 1 too.
    _toExpandLevel = kept < 1 || kept > _maxExpandLevel ? 1 : kept;
    // Choose goes through this list, so rows of the earlier reply must be gone before the new ones
    // are entered.
    _itemList.clear();
    SkeinTools::SetGListData<PanelFormationTroopItem>(
        FormationTroopList, _data->buildList,
        [this](PanelFormationTroopItem& item, const Shared<CreateArmyInfo>& type, int32_t) {
            item.Owner().SetName(std::to_string(type->goodsId)); // the tutorial finds it so
            const float materials =
                TroopWndManager::GetFormationMaterials(type->type, _factory._weaponType, _data->factoryLevel);
            item.SetData(type, _data, materials, _toExpandLevel,
                         [this](int32_t weaponType, int32_t level) { OnClick(weaponType, level); });
            _itemList.emplace_back(&item);
        });
    SetPage("slidingBar_grayed", _maxExpandLevel < 2);
    // Sets up the slider and the text. The rows were just given this same level, so
    // RereshToExpandLevel finds no change and doesn't draw them twice.
    Choose(_toExpandLevel);
}

void PanelFormationTroop::Choose(int32_t level)
{
    // The inner max keeps the bounds in order for std::clamp should the highest level be below 1.
    // The buttons simply pass one level more or less and rely on this to stop at the ends.
    _toExpandLevel = std::clamp(level, 1, std::max(1, _maxExpandLevel));
    Preferences::SetInt(LevelKey(), _toExpandLevel);
    GSelectedExpandLevelText->SetText(std::to_string(_toExpandLevel));
    GSelectedExpandSlider->SetMin(1);
    GSelectedExpandSlider->SetMax(_maxExpandLevel);
    GSelectedExpandSlider->SetValue(_toExpandLevel);
    for (const Ref<PanelFormationTroopItem>& item : _itemList)
        item->RereshToExpandLevel(_toExpandLevel);
}

int32_t PanelFormationTroop::WorkPage() const
{
    constexpr int32_t IsArmyFull = 2;
    const PlayerInfo& player = PlayerManager::MainPlayer();
    // A full army matters only while something waits in the queue; with an empty queue the base
    // class decides on the page.
    const bool isFull = !_data->queueinfo.buildList.empty() && player._curArmyNum >= player._maxArmyNum;
    return isFull ? IsArmyFull : QueueBase::WorkPage();
}

void PanelFormationTroop::ShowQueue()
{
    constexpr float Second = 1000;
    const QueueInfo& queue = _data->queueinfo;
    State state{.buildId = _factory._id,
                .quickType = QuickType::ArmyForm,
                .passTime = static_cast<float>(queue.curTotalTime - queue.curTime) / Second,
                .totalTime = static_cast<float>(queue.totalTime) / Second};
    // Until a size is known, the default of State stays in force.
    if (_maxQueueSize > 0) state.maxQueueSize = _maxQueueSize;
    for (size_t i = 0; i < queue.buildList.size(); i++) {
        const int32_t type = queue.buildList[i];
        // The position is kept as index because a cancellation names both type and place: the same
        // type may stand in the queue more than once.
        state.entries.push_back({.index = static_cast<int32_t>(i),
                                 .id = type,
                                 .name = ActorKind::GetArmyTypeString(type),
                                 .iconName = TroopIcon(type),
                                 .costTime = static_cast<float>(queue.curTotalTime) / Second,
                                 .quickType = QuickType::ArmyForm,
                                 .level = i < _data->queueinfoLevel.size() ? _data->queueinfoLevel[i] : 1,
                                 .hasOtherSkin = TroopSkinManager::Instance()->IsDiffEffectAndShow(type)});
    }
    SetData(std::move(state));
}

// --- What the player does

void PanelFormationTroop::OnClick(int32_t weaponType, int32_t level)
{
    // Counts against the last reply, so orders still under way are not included. While
    // _maxQueueSize is 0, this refuses every order.
    if (static_cast<int32_t>(_data->queueinfo.buildList.size()) >= _maxQueueSize) return Tell("100080");
    SendOrder<CreateArmy>({.factoryId = _factory._id, .type = weaponType, .level = level});
    Monitor::TrainTroop(weaponType);
}

void PanelFormationTroop::RequestCancel(const QueueItemData& entry)
{
    // Type and index both come from the entry as it was drawn, so they describe the queue of the
    // last reply.
    SendOrder<CancelCreateArmy>({.factoryId = _factory._id, .type = entry.id, .index = entry.index});
    Monitor::CancelTrainTroop();
}

void PanelFormationTroop::OnChangeAutoActive(ui::Event&)
{
    // Sent without waiting for an answer. The next build list sets the button again to what the
    // server holds.
    SocketWorker::Instance()->SendProtocol<BuildingBaseArmyAutoEnter>(
        {.buildingId = _factory._id, .isActive = GAutoActiveBtn->IsSelected()});
}
