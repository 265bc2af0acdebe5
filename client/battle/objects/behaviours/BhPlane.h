#pragma once

#include "client/battle/objects/Actor.h"

// Tells an aircraft's model what it attacks. The model finds its own way there.
class BhPlane : public IActorBehaviour {
public:
    using IActorBehaviour::IActorBehaviour;

    void Begin() override { HandleOnChanged(); }
    void HandleOnChanged() override;
    void OnModelChanged() override { HandleOnChanged(); }
};
