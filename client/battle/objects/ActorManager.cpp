/*
 * Keeps the table of map objects in step with what the server tells, and drives those objects
 * frame by frame. A new one goes through AddSimpleActor into the grid, the table and one of two
 * waiting lists, and gets its behaviours later, from InitActors, within the frame's share of time.
 * Update then runs the behaviours that asked for it, applies requested changes and asks the server
 * about the buildings' work. Objects leave through RemoveActor, which takes them out of both grid
 * and table before destroying them: the two must change together.
 */
#include "client/battle/objects/ActorManager.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/camera/Zoom.h"
#include "client/battle/map/FrameUpdateManager.h"
#include "client/battle/objects/ActorConfig.h"
#include "client/battle/objects/ArmyType.h"
#include "client/battle/objects/MapObjInfo.h"
#include "client/battle/objects/MyListPool.h"
#include "client/battle/select/Selector.h"
#include "client/battle/view/PresenterColorHelper.h"
#include "client/core/ConfigSets.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/network/SocketWorker.h"
#include "client/session/battlefield/BattleScene.h"
#include "config/tables/settings.h"
#include "config/tables/weapon.h"
#include "engine/Clock.h"
#include "engine/ProfileScope.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/login.h"

#include <algorithm>
#include <limits>

Ref<ActorManager> ActorManager::_instance;
Signal<Actor&> ActorManager::OnActorDelete;

void ActorManager::OnCreate()
{
    _instance = this;
    _models.Create(Owner());
    _shadows.Create(Owner());
}

void ActorManager::OnDestroy()
{
    _models.Clear();
    PresenterColorHelper::ClearMaterialCache();
}

int32_t ActorManager::LayerIndex()
{
    const auto camera = TerrainCamera::Instance();
    return camera ? camera->LayerIndex() : 0;
}

Ref<Actor> ActorManager::TryGetActor(const MapObjId& id) const
{
    const auto found = _actors.find(id);
    return found == _actors.end() ? Ref<Actor>() : found->second;
}

// A visit may destroy objects that are still ahead in the list; the IsAlive test passes over them.
static void VisitAll(const std::vector<Actor*>& actors, const ActorManager::Visit& visit)
{
    for (Actor* actor : actors)
        if (actor->IsAlive() && visit(*actor)) return;
}

void ActorManager::ForeachActor(const Visit& visit) const
{
    // Visits run over a copy, since a function that adds or removes objects would break an
    // iteration of _actors itself.
    const PooledList<Actor*> all;
    all->reserve(_actors.size());
    for (const auto& [id, actor] : _actors)
        all->push_back(actor.Address());
    VisitAll(*all, visit);
}

void ActorManager::ForeachActorInRange(Vector3 centre, int32_t range, const Visit& visit) const
{
    const PooledList<Actor*> near;
    m_gridManager.GetObj(centre, range, *near);
    VisitAll(*near, visit);
}

void ActorManager::GetActorInRange(Vector3 centre, int32_t range, std::vector<Ref<Actor>>& list) const
{
    const PooledList<Actor*> near;
    m_gridManager.GetObj(centre, range, *near);
    list.insert(list.end(), near->begin(), near->end());
}

// A building that is not on the list takes the answer of its owner's nearest other centre in view.
// With centres 40 and 90 away, only the one at 40 is asked, even if the other is on the list.
// Without a centre in view the answer is no.
bool ActorManager::CanBeAttacked(const MapObjId& id, bool isCenter) const
{
    if (CanBeAttackedListContains(id)) return true;
    const Ref<Actor> actor = TryGetActor(id);
    if (isCenter || !actor) return false;
    const Actor* nearest = nullptr;
    float least = std::numeric_limits<float>::max();
    for (const auto& [other, centre] : _actors) {
        if (other.owner != id.owner || other == id || !centre->IsCenterBuilding()) continue;
        const float distance = glm::distance(centre->TransformPos(), actor->TransformPos());
        if (distance >= least) continue;
        least = distance;
        nearest = centre.Address();
    }
    return nearest && CanBeAttackedListContains(nearest->Id());
}

int32_t ActorManager::GetEnterAttrPriority(const EnterAttr& attr, int64_t playerId, int64_t gangId)
{
    if (attr.id.owner == playerId) return 3;
    const auto* weapon = Config<TCombatWeaponInfo>().Get(attr.objAttr.weaType);
    if (weapon && Actor::IsCenterBuildingTp(weapon->armyType)) return 2;
    return attr.gangId == gangId;
}

float ActorManager::GetRemoveProtectCircleRadio()
{
    return Config<TClientConfig>().Float("eBuildingRadiusForProtectAlert", 0);
}

void ActorManager::ClearActors()
{
    _models.Clear();
    RemoveAllActors();
    // The old objects are gone before the request is sent, so what the server then lists is made
    // anew by AddActors, not updated.
    SocketWorker::Instance()->SendProtocol<EnterWorld>({.view = BattleScene::Current().GetViewParam()});
}

// What is selected stays selected.
void ActorManager::RemoveAllActors()
{
    // The ids are copied first, because RemoveActor erases from _actors.
    std::vector<MapObjId> all;
    for (const auto& [id, actor] : _actors)
        all.push_back(id);
    RemoveActors(all);
}

void ActorManager::AddActors(const std::vector<Shared<EnterAttr>>& attrs,
                             const std::vector<Shared<FightObjAttr>>& fights)
{
    for (const auto& attr : attrs)
        if (const Ref<Actor> actor = TryGetActor(attr->id))
            actor->SetEnterAttr(*attr);
        else
            AddSimpleActor(*attr);
    // Fights come after the objects, so that an attacker that has only just entered is found.
    for (const auto& fight : fights)
        if (const Ref<Actor> actor = TryGetActor(fight->attackerId))
            actor->SetAttackTarget(fight->defenderId, fight->defenderPos, false);
}

void ActorManager::AddSimpleActor(const EnterAttr& attr)
{
    const ProfileScope scope("ActorManager.AddSimpleActor");
    // An object whose weapon type has no row is dropped here, before anything is made for it.
    if (!Config<TCombatWeaponInfo>().Get(attr.objAttr.weaType)) return;
    const Ref<Actor> actor = Object::Make("a", &Owner())->Add<Actor>();
    actor->SetEnterAttr(attr);
    // From afar a chip will stand for it.
    actor->SetPileUp(!Zoom::IsNear());
    m_gridManager.AddObj(*actor);
    actor->Initialize();
    _actors[attr.id] = actor;
    (actor->IsCenterBuilding() ? _initCentres : _initOthers).push_back(actor);
    // Listeners can already look the object up by its id, but InitActor has yet to set its
    // behaviours.
    OnActorMoveToEnter.Raise(*actor);
}

void ActorManager::RemoveActors(const std::vector<MapObjId>& ids)
{
    for (const MapObjId& id : ids)
        RemoveActor(id, false);
}

void ActorManager::RemoveActor(const MapObjId& id, bool isFacilityBuildingDead)
{
    // This reference keeps hold of the object after its entry in the table is erased.
    const Ref<Actor> actor = TryGetActor(id);
    if (!actor) return;
    if (actor->HasState(MapObjState::Loading)) RequestBuildingStateUpdate();
    m_gridManager.RemObj(*actor);
    _actors.erase(id);
    // Its model goes back, whether it was shown or not.
    actor->_isVisible = true;
    // With _isVisible forced to true, UpdateVisibleState sees a change even for a hidden object
    // and tells its behaviours to hide.
    actor->SetExposed(false);
    if (isFacilityBuildingDead) actor->ExecuteDeathEvent();
    // Listeners are told before the destruction, while they can still read the object.
    OnActorDelete.Raise(*actor);
    actor->Owner().Destroy();
}

void ActorManager::Lose(const std::vector<MapObjId>& gone)
{
    RemoveActors(gone);
    // Raised for the whole list, including ids that RemoveActor did not find.
    OnGone.Raise(gone);
}

// A new connection tells of all that is in view, but not of what has gone since the old one was lost.
void ActorManager::OnEnterWorld()
{
    RemoveAllActors();
    _shadows.Replace({});
}

void ActorManager::OnActorMoved(Actor& actor)
{
    m_gridManager.UpdateObj(actor);
}

void ActorManager::KeepUpdating(Actor& actor, IActorBehaviour& behaviour)
{
    _busy.push_back({&actor, &behaviour});
}

void IActorBehaviour::KeepUpdating()
{
    // The flag keeps a behaviour from being in _busy twice, which would update it twice a frame.
    if (_updating) return;
    _updating = true;
    ActorManager::Instance()->KeepUpdating(_actor, *this);
}

void ActorManager::Update()
{
    // New objects wait while the ground is being laid; those that are there go on.
    if (!FrameUpdateManager::Instance().GetLevelState(UpdaterLevel::level1)) InitActors();
    // Behaviours run before changes are applied, so what they request here takes effect in the
    // same frame.
    UpdateBehaviours();
    DoActorRealApplyChange();
    if (_buildingStateDirty && Clock::Now() >= _nextBuildingState) DoRefreshBuildingStateShown();
    _models.Update();
}

void ActorManager::InitActors()
{
    const bool waiting = !_initCentres.empty() || !_initOthers.empty();
    // Set on each call, so the level is also released once both lists are empty.
    FrameUpdateManager::Instance().SetState(UpdaterLevel::level2, waiting);
    if (!waiting) return;
    const int32_t least = ResourceLoader::IsHD() ? 80 : 30;
    _smartPerFrame = FrameUpdateManager::Instance().GetSmartPerFrameCount(_smartPerFrame, 500, least);
    const int64_t end = FrameUpdateManager::EndOfShare();
    // Both lists draw on one budget. With 30 to spend, 10 centres and 50 others, all centres and
    // 20 others are done if time allows, and 30 wait for later frames.
    for (auto* pending : {&_initCentres, &_initOthers}) {
        size_t done = 0;
        // An entry whose object has gone meanwhile is passed over without using up the count.
        while (done < pending->size() && _smartPerFrame > 0 && Clock::DeviceTime() < end)
            if (const Ref<Actor> actor = (*pending)[done++]) InitActor(*actor);
        pending->erase(pending->begin(), pending->begin() + ptrdiff_t(done));
    }
}

void ActorManager::InitActor(Actor& actor)
{
    _smartPerFrame--;
    RunStep([&] { actor.SetBehaviours(ActorConfig::AddBehavioursByArmyType(actor)); });
}

// Packs those that go on to the front of the same list. The kept count never passes i, so no
// unread entry is overwritten: if the second of five ends, the other four move to places 0 to 3.
void ActorManager::UpdateBehaviours()
{
    size_t kept = 0;
    // Some begin while others are updated.
    for (size_t i = 0; i < _busy.size(); i++) {
        // A copy, as a behaviour that begins during the update may make the list grow and move its
        // entries.
        const Busy busy = _busy[i];
        if (!busy.actor) continue;
        bool goesOn = false;
        RunStep([&] { goesOn = busy.behaviour->Update(); });
        // The update may have destroyed the object, so its behaviour must not be touched before
        // this second test.
        if (!busy.actor) continue;
        if (goesOn)
            _busy[kept++] = busy;
        else
            busy.behaviour->_updating = false;
    }
    _busy.resize(kept);
}

void ActorManager::DoActorRealApplyChange()
{
    // What changes meanwhile is told in the next frame.
    const PooledList<Ref<Actor>> changed;
    // Swapping empties the member list, so requests made during the loop gather there without
    // disturbing it.
    changed->swap(_needApplyChangeActors);
    for (const Ref<Actor>& actor : *changed)
        if (actor) RunStep([&] { actor->RealApplyChange(); });
}

// The card of a selected building, or carrier, tells of its work too.
static void RefreshSelected()
{
    const auto selector = Selector::Instance();
    const PickInfo* active = selector ? selector->ActiveSelection() : nullptr;
    if (!active || !active->IsObject() || !MapObjInfo::Instance()) return;
    const int32_t type = active->_armyType;
    if (ActorKind::IsCenterBuildingTp(type) || type == ArmyType::Carrier || ArmyType::IsBase(type) ||
        ArmyType::IsFactory(type))
        MapObjInfo::Instance()->Ask(active->_id);
}

void ActorManager::DoRefreshBuildingStateShown()
{
    // Cleared before the zoom test, so a request made from afar is not kept for later.
    _buildingStateDirty = false;
    // Spaces the requests: after one at 10, a change at 10.4 waits until 11.
    _nextBuildingState = Clock::Now() + 1;
    if (!Zoom::IsNear()) return;
    LogicBuildingStateShownReq::Data request;
    for (const auto& [id, actor] : _actors)
        if (actor->CanRefreshBuildingStateShown())
            request.buildings.push_back(Share(BuildingStateShown{.id = id, .armyType = actor->ArmyType()}));
    if (!request.buildings.empty()) SocketWorker::Instance()->SendProtocol<LogicBuildingStateShownReq>(request);
    RefreshSelected();
}
