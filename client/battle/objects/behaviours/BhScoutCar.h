#pragma once

#include "client/battle/objects/Actor.h"

// Shows a scout car that hides, looks around, or was found.
class BhScoutCar : public IActorBehaviour {
public:
    using IActorBehaviour::IActorBehaviour;

    void Begin() override { CheckScoutCarState(); }
    void HandleOnChanged() override { CheckScoutCarState(); }
    void HandleOnDiplomacyChange() override { CheckScoutCarState(); }
    void OnModelChanged() override { CheckScoutCarState(); }

private:
    void CheckScoutCarState();
};
