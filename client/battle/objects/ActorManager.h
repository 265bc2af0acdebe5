#pragma once

#include "client/battle/objects/Actor.h"
#include "client/battle/objects/ActorGridManager.h"
#include "client/battle/objects/FacilityShadows.h"
#include "client/battle/objects/ModelPools.h"
#include "protocol/messages/client/change.h"
#include "protocol/messages/client/move.h"
#include "protocol/messages/client/view.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/market.h"

#include <functional>
#include <unordered_map>
#include <unordered_set>
#include <vector>

// All objects of the battlefield that are in the player's view: makes them, hands them what the map server tells, and
// takes them away.
class ActorManager : public Component {
public:
    static Ref<ActorManager> Instance() { return _instance; }

    // None when it is not in view.
    Ref<Actor> TryGetActor(const MapObjId& id) const;
    // Until the function returns true. Objects may go meanwhile.
    using Visit = std::function<bool(Actor&)>;
    void ForeachActor(const Visit& visit) const;
    void ForeachActorInRange(Vector3 centre, int32_t range, const Visit& visit) const;
    void GetActorInRange(Vector3 centre, int32_t range, std::vector<Ref<Actor>>& list) const;

    // One has come into view; one goes.
    Signal<Actor&> OnActorMoveToEnter;
    static Signal<Actor&> OnActorDelete;
    // These are no more, whether they were in view or not.
    Signal<const std::vector<MapObjId>&> OnGone;

    // Where only neighbours may be attacked: whether the server allows this one. A building may be when the nearest
    // centre of its owner is.
    bool CanBeAttackedListContains(const MapObjId& id) const { return CanBeAttackedList.contains(id); }
    bool CanBeAttacked(const MapObjId& id, bool isCenter) const;
    // How much an object that comes into view matters to a player: 3 for an own one, 2 for a centre building, 1 for one
    // of the same alliance, else 0.
    static int32_t GetEnterAttrPriority(const EnterAttr& attr, int64_t playerId, int64_t gangId);
    // How near to a building whoever comes is told that its protection would end. 0 when the content has no limit.
    static float GetRemoveProtectCircleRadio();
    // Asks for the whole view again.
    void ClearActors();
    // What buildings show of their work is out of date.
    void RequestBuildingStateUpdate() { _buildingStateDirty = true; }

    ActorGridManager& Grid() { return m_gridManager; }
    ModelPools& Models() { return _models; }
    FacilityShadows& Shadows() { return _shadows; }

    // For the objects.
    void OnActorMoved(Actor& actor);
    void RequestActorRealApplyChange(Actor& actor) { _needApplyChangeActors.emplace_back(&actor); }
    void KeepUpdating(Actor& actor, IActorBehaviour& behaviour);
    void NotifyActorDie(const MapObjId& id) { Lose({id}); }
    // The camera's zoom, 0 for the nearest.
    static int32_t LayerIndex();

    void Update() override;

protected:
    void OnCreate() override;
    void Start() override;
    void OnDestroy() override;

private:
    struct Hash {
        size_t operator()(const MapObjId& id) const { return id.KeyHash(); }
    };
    struct Busy {
        Ref<Actor> actor;
        IActorBehaviour* behaviour;
    };

    void AddActors(const std::vector<Shared<EnterAttr>>& attrs, const std::vector<Shared<FightObjAttr>>& fights);
    void AddSimpleActor(const EnterAttr& attr);
    void RemoveActors(const std::vector<MapObjId>& ids);
    void RemoveAllActors();
    void RemoveActor(const MapObjId& id, bool isFacilityBuildingDead);
    void Lose(const std::vector<MapObjId>& gone);
    void OnEnterWorld();
    // Calls a method of the object, if it is in view.
    template <class... Parameters, class... Arguments>
    void Tell(const MapObjId& id, void (Actor::*method)(Parameters...), const Arguments&... arguments);

    void InitActors();
    void InitActor(Actor& actor);
    void UpdateBehaviours();
    void DoActorRealApplyChange();
    void DoRefreshBuildingStateShown();

    void OnChangeViewRes(const ChangeViewRes::Data& reply);
    void OnMoveToEnter(const MoveToEnter::Data& enter);
    void OnMoveToLeave(const MoveToLeave::Data& leave);
    void OnDelMapObject(const DelMapObject::Data& gone);
    void OnDelFacility(const DelFacility::Data& gone);
    void OnMoveBroadcast(const MoveBroadcast::Data& move);
    void OnMoveStopBroadcast(const MoveStopBroadcast::Data& stop);
    void OnMoveStopBroadcastBatch(const MoveStopBroadcastBatch::Data& stops);
    void OnMapStartAttack(const MapStartAttack::Data& attack);
    void OnMapAttackRes(const MapAttackResult::Data& result);
    void OnMapStartAoeAttack(const MapStartAoeAttack::Data& attack);
    void OnMapAoeAttackResult(const MapAoeAttackResult::Data& result);
    void OnNotifyChange(const NotifyChange::Data& change);
    void OnBatchNotifyChange(const BatchNotifyChange::Data& changes);
    void OnNotifyRoleGangChange(const NotifyRoleGangChange::Data& change);
    void OnLogicBuildingStateShownRep(const LogicBuildingStateShownRep::Data& reply);
    void OnTKillNpcrewardRes(const TKillNpcrewardRes::Data& reward);

    void OnLayerChange(int32_t from, int32_t to);
    void HandleOnDiplomacyChange();

    static Ref<ActorManager> _instance;

    std::unordered_map<MapObjId, Ref<Actor>, Hash> _actors;
    ActorGridManager m_gridManager;
    ModelPools _models;
    FacilityShadows _shadows;
    // Those that wait for their behaviours: centre buildings come first.
    std::vector<Ref<Actor>> _initCentres, _initOthers;
    int32_t _smartPerFrame = 30;
    std::vector<Busy> _busy;
    std::vector<Ref<Actor>> _needApplyChangeActors;
    std::unordered_set<MapObjId, Hash> CanBeAttackedList;
    bool _buildingStateDirty = false;
    // In a fight buildings change all the time.
    double _nextBuildingState = 0;
};
