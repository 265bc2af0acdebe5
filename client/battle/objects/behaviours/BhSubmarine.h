#pragma once

#include "client/battle/objects/Actor.h"

// Lets a submarine dive, and shows how far it shoots while it lies in wait, and that it strikes.
class BhSubmarine : public IActorBehaviour {
public:
    using IActorBehaviour::IActorBehaviour;

    void Begin() override { CheckShipState(); }
    void HandleOnChanged() override { CheckShipState(); }
    void OnLayerChange(int32_t, int32_t) override { CheckShipState(); }
    void OnModelChanged() override { CheckShipState(); }

private:
    void CheckShipState();
    void ShowRange(bool shows);

    Ref<Object> _range;
};
