#pragma once

#include "client/battle/objects/Actor.h"

// Shows how far a submarine shoots that lies in wait, and that it strikes.
class BhSubmarine : public IActorBehaviour {
public:
    using IActorBehaviour::IActorBehaviour;

    void Begin() override { CheckShipState(); }
    void HandleOnChanged() override { CheckShipState(); }
    void OnModelChanged() override { CheckShipState(); }

private:
    void CheckShipState();
    void ShowRange(bool shows);

    Ref<Object> range;
};
