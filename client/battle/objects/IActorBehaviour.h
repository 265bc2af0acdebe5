#pragma once

#include "client/battle/view/IPresenter.h"

#include <cstdint>

namespace qv {
struct BuildingStateShown;
}

// One side of how a map object behaves: it walks, it shoots, it shows its marks. An object has several, by its army
// type. They live as long as it does and hear in their order what happens to it.
class IActorBehaviour {
public:
    explicit IActorBehaviour(Actor& actor) : _actor(actor) {}
    virtual ~IActorBehaviour() = default;

    // All behaviours of the object are there.
    virtual void Begin() {}
    // Once for all that has changed since the last time.
    virtual void HandleOnChanged() {}

    virtual void HandleOnVisible(bool) {}
    virtual void HandleOnSelect(bool) {}
    virtual void HandleOnDie() {}
    virtual void HandleOnDiplomacyChange() {}
    // The camera's zoom, 0 for the nearest.
    virtual void OnLayerChange(int32_t, int32_t) {}
    // The object has another model, or none any more.
    virtual void OnModelChanged() {}
    // What a building does, as the server tells it.
    virtual void RefreshBuildingStateShown(const BuildingStateShown&) {}

    // Each frame after KeepUpdating, until it returns false.
    virtual bool Update() { return false; }

protected:
    void KeepUpdating();

    Actor& _actor;

private:
    friend class ActorManager;
    bool _updating = false;
};
