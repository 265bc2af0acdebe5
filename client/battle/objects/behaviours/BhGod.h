#pragma once

#include "client/battle/objects/Actor.h"

// Shows that nobody may attack a city, and for how long.
class BhGod : public IActorBehaviour {
public:
    using IActorBehaviour::IActorBehaviour;

    void Begin() override { CheckBuildingState(); }
    void HandleOnChanged() override { CheckBuildingState(); }
    void HandleOnVisible(bool) override { CheckBuildingState(); }
    void OnLayerChange(int32_t, int32_t) override { CheckBuildingState(); }
    void OnModelChanged() override { CheckBuildingState(); }
    // Until the protection ends.
    bool Update() override;

private:
    bool IsProtected() const;
    void CheckBuildingState();
};
