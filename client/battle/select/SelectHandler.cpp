/*
 * Draws three kinds of marks for the selection: flags for the orders of the active object, a range
 * ring that hangs on it, and marks on what the player's single selected object attacks. Signals
 * for selection, camera layer and order queue redraw what they touch, and Watch goes over range
 * and targets again every second. Flags and target marks are thrown away and made anew each time,
 * whereas the ring is kept while its owner and size are the same.
 */
#include "client/battle/select/SelectHandler.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/camera/Zoom.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/DiplomacyManager.h"
#include "client/battle/objects/OrderQueues.h"
#include "client/battle/select/CommandId.h"
#include "client/battle/select/CommandManager.h"
#include "client/battle/select/Selector.h"
#include "client/battle/view/BasePresenter.h"
#include "client/core/ConfigSets.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/network/SocketWorker.h"
#include "config/tables/army.h"
#include "engine/Log.h"
#include "engine/ProfileScope.h"
#include "engine/assets/Prefab.h"
#include "engine/model/Mesh.h"
#include "engine/model/Renderer.h"

#include <algorithm>
#include <numbers>
#include <string>

// A range of 300 gives a scale of 2.3.
static constexpr float RangeScale = 0.0076666665f; // of the ring's model for one logic unit
static constexpr float InTargetRing = 10;          // side of the circle around which the ring of targets fits
static constexpr float AreaRadius = 50;            // of an attack on a place

struct OrderFlag {
    int32_t order;
    const char* model;
};
// An order without a row here gets no flag, and ShowFlagOnTargetPos logs an error for it.
static constexpr OrderFlag OrderFlags[] = {
    {CommandId::Move, "target_move"},
    {CommandId::March, "target_move"},
    {CommandId::Enter, "target_jinru"},
    {CommandId::AttackTo, "target_jingong"},
    {CommandId::Hold, "target_zhufang"},
    {CommandId::Capture, "target_zhanling"},
    {CommandId::UpgradeBuilding, "target_upgradeFacility"},
    {CommandId::ContinueUpgrade, "target_upgradeFacility"},
    {CommandId::Repair, "target_repairFacility"},
    {CommandId::ContinueConstruct, "target_buildFacility"},
    {CommandId::PlannedFacility, "target_buildFacility"},
};

static std::string GetFlagNameByTargetType(int32_t order)
{
    const auto* flag = std::ranges::find(OrderFlags, order, &OrderFlag::order);
    return flag == std::end(OrderFlags) ? "" : flag->model;
}

static Colour RangeColour(DiplomacyType relation)
{
    switch (relation) {
    case DiplomacyType::Owner:
        return Colour::FromBytes(0, 53, 206, 125);
    case DiplomacyType::Enemy:
        return Colour::FromBytes(148, 0, 0, 125);
    case DiplomacyType::Friend:
        return Colour::FromBytes(0, 148, 44, 125);
    case DiplomacyType::Neutral:
        return Colour::FromBytes(231, 196, 0, 125);
    default:
        return {};
    }
}

static Ref<Object> Make(const std::string& name, Ref<Object> parent = {})
{
    // Null when the model can't be loaded, so callers must check.
    const auto model = ResourceLoader::LoadFromKernelBundle<Prefab>("Effect", name + ".prefab");
    return model ? model->Make(parent) : Ref<Object>();
}

Ref<SelectHandler> SelectHandler::_instance;

void SelectHandler::OnCreate()
{
    _instance = this;
}

void SelectHandler::Start()
{
    Selector::Instance()->OnSelectionChange.Add(this, &SelectHandler::OnSelectionChange);
    TerrainCamera::Instance()->OnLayerChange.Add(this, &SelectHandler::OnLayerChange);
    OrderQueues::Instance()->OnExecuteQueueChange.Add(this, &SelectHandler::OnExecuteQueueChange);
    ActorManager::Instance()->OnActorMoveToEnter.Add(this, [this](Actor& actor) {
        // The ring belongs to the active object alone, so other actors don't matter here.
        const PickInfo* active = Selector::Instance()->ActiveSelection();
        if (active && active->_id == actor.Id()) RefreshRange();
    });
    // After a new command the assigned target is out of date, and ShowAttackTarget would go on
    // marking it while the object has no target of its own.
    if (const auto commands = CommandManager::Instance())
        commands->OnCommandConfirm.Add(this, [this] { _targetId = {}; });
    SocketWorker::AddProtListener<ShortcutInfoRes>(this, &SelectHandler::OnShortcutInfoRes);
    Every(1, 1, [this] { Watch(); });
}

Ref<Actor> SelectHandler::OwnActor()
{
    const auto& picks = Selector::Instance()->Selections();
    // With several objects selected there is no single attacker, so the result is null and no
    // targets are marked.
    const auto actor = picks.size() == 1 ? ActorManager::Instance()->TryGetActor(picks.front()._id) : nullptr;
    return actor && actor->IsMy() ? actor : nullptr;
}

void SelectHandler::OnSelectionChange()
{
    // Must come before ShowAttackTarget, which would otherwise mark the old object's target for
    // the new one.
    _targetId = {};
    RefreshFlagTargetOnChange();
    RefreshRange();
    ShowAttackTarget();
}

void SelectHandler::OnLayerChange(int32_t, int32_t to)
{
    for (const Ref<Object>& effect : _effects)
        if (effect) effect->SetActive(to <= Zoom::Middle);
    for (const Ref<Object>& flag : _flags)
        if (flag) flag->SetActive(to < Zoom::Farthest);
    // Whether there is a ring at all depends on the zoom.
    RefreshRange();
}

// It lies on the ground, also below an aircraft, and doesn't tell where a foe goes in the fog.
void SelectHandler::Update()
{
    // The ring's owner is found through its parent, so no second reference has to be kept in step.
    const auto actor = _rangeObj ? _rangeObj->GetAbove<Actor>() : Ref<Actor>();
    if (!actor) return;
    _rangeObj->SetActive(actor->IsVisible());
    // The offset counts from the actor, so it cancels the actor's height: at height 30 it is -29.
    _rangeObj->SetLocalPosition({0, 1 - actor->TransformPos().y, 0});
}

// Once a second.
void SelectHandler::Watch()
{
    ShowAttackTarget();
    RefreshRange();
    // What has arrived needs no flag any more, and what sets out a moment after its order needs it still.
    const PickInfo* active = Selector::Instance()->ActiveSelection();
    const auto actor = active ? ActorManager::Instance()->TryGetActor(active->_id) : nullptr;
    // The first flag goes off only while the actor has both states, and lacking either one keeps
    // it on. The layer is checked too, as this would otherwise bring back a flag that
    // OnLayerChange has hidden.
    if (actor && !_flags.empty() && _flags.front() && ActorManager::LayerIndex() < Zoom::Farthest)
        _flags.front()->SetActive(!actor->HasState(MapObjState::STATE_Idle) || !actor->HasState(MapObjState::IDLE));
}

// --- Where the orders lead

void SelectHandler::OnExecuteQueueChange(const MapObjId& id)
{
    const PickInfo* active = Selector::Instance()->ActiveSelection();
    if (active && active->_id == id) RefreshFlagTargetOnChange();
}

void SelectHandler::RefreshFlagTargetOnChange()
{
    const ProfileScope scope("SelectHandler.ShowExeQueueFlagTarget");
    // Comes before the early returns, so that a selection without orders doesn't keep the flags of
    // the last one.
    RecycleAllFlagObj();
    const PickInfo* active = Selector::Instance()->ActiveSelection();
    if (!active || !ActorKind::IsMyId(active->_id.owner)) return;
    const auto* orders = OrderQueues::Instance()->GetExecuteQueue(active->_id);
    if (!orders) return;
    std::vector<DestPoint> points;
    for (const Shared<ExecuteListBean>& order : *orders)
        points.push_back({order->eventType, order->despos});
    ShowFlagOnTargetPos(points);
}

void SelectHandler::ShowFlagOnTargetPos(const std::vector<DestPoint>& points)
{
    const ProfileScope scope("SelectHandler.ShowFlagOnTargetPos");
    // Callers from outside come here directly, without the clearing in RefreshFlagTargetOnChange.
    RecycleAllFlagObj();
    for (const DestPoint& point : points) {
        const std::string name = GetFlagNameByTargetType(point.pointType);
        if (name.empty()) Log::Error("Can't get objName, flagType = {}", point.pointType);
        const Ref<Object> flag = name.empty() ? Ref<Object>() : Make(name, &Owner());
        // An order without a model is skipped, and those after it still get their flags.
        if (!flag) continue;
        flag->SetPosition({point.pointPos.x, 0, point.pointPos.y});
        flag->SetActive(ActorManager::LayerIndex() < Zoom::Farthest);
        _flags.push_back(flag);
    }
}

void SelectHandler::RecycleAllFlagObj()
{
    const ProfileScope scope("SelectHandler.RecycleAllFlagObj");
    for (const Ref<Object>& flag : _flags)
        if (flag) flag->Destroy();
    _flags.clear();
}

// --- How far it shoots

// 0 for none.
float SelectHandler::RangeToShow(const Ref<Actor>& actor)
{
    // The ring is shown from near only, and a ruin has none.
    if (!actor || actor->HasState(MapObjState::RUIN) || !Zoom::IsNear()) return 0;
    const auto* display = Config<TCombatArmyTypeDisplay>().Get(actor->ArmyType());
    return display && display->clickShowRange == 1 ? actor->Attr().objAttr.range : 0;
}

void SelectHandler::RefreshRange()
{
    const PickInfo* active = Selector::Instance()->ActiveSelection();
    const auto actor = active ? ActorManager::Instance()->TryGetActor(active->_id) : nullptr;
    const float range = RangeToShow(actor);
    // A ring that hangs on another object doesn't count as shown, so a new selection gets its own.
    const bool isShown = _rangeObj && actor && _rangeObj->Parent().Get() == &actor->Owner();
    // The scale was set from this same product, so an exact comparison works. Without this return,
    // the call from Watch would rebuild the ring every second.
    if (isShown && _rangeObj->LocalScale().x == range * RangeScale) return;
    if (_rangeObj) _rangeObj->Destroy();
    if (range <= 0) return;
    // It goes along with the object, and away with it.
    _rangeObj = Make("rangeShow", &actor->Owner());
    if (!_rangeObj) return;
    _rangeObj->SetLocalScale(Vector3(range * RangeScale));
    if (const auto ring = _rangeObj->GetBelow<Renderer>())
        ring->OwnMaterial()->SetColour("_TintColor", RangeColour(actor->GetDiplomacy()));
}

// --- What it attacks

void SelectHandler::OnShortcutInfoRes(const ShortcutInfoRes::Data& info)
{
    const auto actor = OwnActor();
    // The answer may arrive when something else is selected, so it counts only for the object that
    // it names.
    if (actor && actor->Id() == info.targetId) _targetId = info.assignedTargetId;
}

void SelectHandler::ShowAttackTarget()
{
    // Marks are not updated in place: all go, also when there is no attacker any more, and those
    // that still hold are made again.
    ClearAttackTarget();
    const auto attacker = OwnActor();
    if (!attacker) return;
    // A target that the attacker has by now goes before the one it was ordered to act on.
    const auto target = ActorManager::Instance()->TryGetActor(attacker->HasTarget() ? attacker->TargetId() : _targetId);
    const bool isAttacking = attacker->HasState(MapObjState::ATTACK);
    // In an attack on an area the target is only drawn as selected here. Its effect is left to the
    // search below, as it would otherwise get two.
    if (target) MarkTarget(*target, isAttacking && !attacker->AoeAttacking());
    if (!isAttacking || !attacker->AoeAttacking()) return;
    // All around the place, in the air or on the ground.
    const auto flies = [](const Actor& actor) { return actor.Altitude() > 0; };
    ActorManager::Instance()->ForeachActorInRange(attacker->TargetLogicPos(), ToInt(AreaRadius), [&](Actor& actor) {
        // Spares the attacker's own camp. If the target flies, only flying objects are marked. If
        // it stands on the ground, or there is none, only those on the ground are.
        if (actor.CampId() != attacker->CampId() && flies(actor) == (target && flies(*target))) MarkTarget(actor, true);
        return false;
    });
}

// Around the circle on which the model stands, be it a tank or a city.
static float TargetRingScale(const Actor& target)
{
    const auto presenter = target.CurrentPresenter().As<BasePresenter>();
    const auto circle = presenter ? presenter->_circleRenderer.As<MeshRenderer>() : Ref<MeshRenderer>();
    // Without a mesh to measure, the collision circle's diameter serves: a radius of 5 gives a
    // scale of 1.
    if (!circle || !circle->mesh) return target.ColiRadius() * 2 / InTargetRing;
    // For a flat square mesh the ball's radius is half the diagonal, so multiplying by the root of
    // 2 gives the side: 7.07 becomes 10.
    const float side = circle->mesh->GetBall().radius * std::numbers::sqrt2_v<float>;
    // The length of the world matrix's first column is the scale along x, which brings the mesh's
    // side to its size on the map.
    return side * glm::length(Vector3(circle->Owner().World()[0])) / InTargetRing;
}

void SelectHandler::MarkTarget(Actor& target, bool isAttacked)
{
    const auto model = target.CurrentPresenter();
    // What can't be seen is not even listed, so ClearAttackTarget has nothing to undo for it.
    if (!target.IsVisible() || !model) return;
    // Kept by id, since the actor may be gone when the marks are cleared.
    _targetList.push_back(target.Id());
    model->DrawSelected(true);
    // As a child of the target, the effect moves along with it.
    const Ref<Object> effect = isAttacked ? Make("target_gongji", &target.Owner()) : Ref<Object>();
    if (!effect) return;
    effect->SetLocalScale(Vector3(TargetRingScale(target)));
    // OnLayerChange only switches effects that exist when the layer changes, so a new one has to
    // apply the same limit itself.
    effect->SetActive(TerrainCamera::Instance()->LayerIndex() <= Zoom::Middle);
    _effects.push_back(effect);
}

void SelectHandler::ClearAttackTarget()
{
    for (const Ref<Object>& effect : _effects)
        if (effect) effect->Destroy();
    _effects.clear();
    // Back to what the selection asks for, not simply off: a target may itself be selected.
    // Objects that have gone are passed over.
    for (const MapObjId& id : std::exchange(_targetList, {}))
        if (const auto actor = ActorManager::Instance()->TryGetActor(id); actor && actor->CurrentPresenter())
            actor->CurrentPresenter()->DrawSelected(actor->IsSelected());
}
