/*
 * Makes the same check from each hook, so it doesn't matter whether state or model comes first.
 */
#pragma once

#include "client/battle/objects/Actor.h"

// Lets a transport aircraft drop supplies.
class BhAirSupply : public IActorBehaviour {
public:
    using IActorBehaviour::IActorBehaviour;

    void Begin() override { DoSupply(); }
    void HandleOnChanged() override { DoSupply(); }
    void OnModelChanged() override { DoSupply(); }

private:
    void DoSupply();
};
