#pragma once

#include "client/battle/objects/Actor.h"

// Shows an object that is still being made as one that isn't quite there.
class BhSpawn : public IActorBehaviour {
public:
    using IActorBehaviour::IActorBehaviour;

    void Begin() override { CheckState(); }
    void HandleOnChanged() override { CheckState(); }
    void OnModelChanged() override;

private:
    void CheckState();

    bool _isSpawn = false;
};
