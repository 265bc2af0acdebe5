#pragma once

#include "client/battle/objects/Actor.h"

// Puts a dome over a city for as long as nobody may attack it.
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
