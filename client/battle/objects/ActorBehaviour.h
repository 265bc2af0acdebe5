#pragma once

#include "client/battle/view/IPresenter.h"

class Actor;

// One side of how a map object behaves: it walks, it shoots, it shows its marks. An object has several, by its army
// type; they live as long as it does and hear in their order what happens to it.
class IActorBehaviour {
public:
    virtual ~IActorBehaviour() = default;

    virtual void Initialize(Actor& actor) = 0;
    // All behaviours of the object are there.
    virtual void Begin() {}
    // Once for all that changed since the last time.
    virtual void HandleOnChanged() {}

    virtual void HandleOnVisible(bool) {}
    virtual void HandleOnSelect(bool) {}
    virtual void HandleOnDie() {}
    virtual void CheckBuildingState() {}
    // None: the object has no model any more, or had none.
    virtual void OnModelChanged(Ref<IPresenter>, Ref<IPresenter>) {}

    // Each frame in which the object walks or fights.
    virtual void Update() {}
};
