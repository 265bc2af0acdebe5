#pragma once

#include "client/battle/objects/Actor.h"

// Digs soldiers in, and out again.
class BhSoldier : public IActorBehaviour {
public:
    using IActorBehaviour::IActorBehaviour;

    void Begin() override { HandleOnChanged(); }
    void HandleOnChanged() override;
    void OnModelChanged() override { HandleOnChanged(); }
};
