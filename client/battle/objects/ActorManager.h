#pragma once

#include "client/battle/objects/Actor.h"
#include "protocol/messages/client/view.h"

#include <functional>
#include <vector>

// All objects of the battlefield that are in the player's view: makes them, hands them what the map server tells, and
// takes them away.
class ActorManager : public Component {
public:
    static Ref<ActorManager> Instance() { return _instance; }

    // None when it is not in view.
    Ref<Actor> TryGetActor(const MapObjId& id) const;
    // Until the function returns true.
    using Visit = std::function<bool(Actor&)>;
    void ForeachActor(const Visit& visit) const;
    void ForeachActorInRange(Vector3 centre, int32_t range, const Visit& visit) const;
    void GetActorInRange(Vector3 centre, int32_t range, std::vector<Ref<Actor>>& list) const;

    // An object has come into view; one goes.
    Event<Actor&> OnActorMoveToEnter;
    static Event<Actor&> OnActorDelete;

    // Where only neighbours may be attacked: whether the server allows this one.
    bool CanBeAttackedListContains(const MapObjId& id) const;
    // Asks for the whole view again.
    void ClearActors();
    // Marks what buildings show as out of date: all, or one.
    void RequestBuildingStateUpdate(bool fromServer, Ref<Actor> actor = {});

    // Orders that wait, by object. The running one is the first.
    const std::vector<Shared<ExecuteListBean>>* GetExecuteQueue(const MapObjId& id) const;
    void OnRemoveExecuteListReq(const MapObjId& id);

private:
    static Ref<ActorManager> _instance;
};
