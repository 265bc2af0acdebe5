#pragma once

#include "client/battle/objects/Actor.h"

// Tanks that change into their other stance neither shoot nor drive.
class BhTanks : public IActorBehaviour {
public:
    using IActorBehaviour::IActorBehaviour;

    void Begin() override { HandleOnChanged(); }
    void HandleOnChanged() override;
    void OnModelChanged() override { HandleOnChanged(); }
};
