#pragma once

#include "client/battle/objects/Actor.h"

enum class StateModelType;
class PanelCityHeadState;

// Shows that a building lies in ruins or is being built, and celebrates when it is done.
class BhStateChangeEffect : public IActorBehaviour {
public:
    explicit BhStateChangeEffect(Actor& actor);

    void Begin() override { CheckBuildingState(); }
    void HandleOnChanged() override { CheckBuildingState(); }
    void HandleOnVisible(bool) override { CheckBuildingState(); }
    void OnLayerChange(int32_t, int32_t) override { CheckBuildingState(); }
    void HandleOnDiplomacyChange() override { CheckBuildingState(); }
    void OnModelChanged() override { CheckBuildingState(); }

private:
    void CheckBuildingState();
    StateModelType GetStateModel() const;
    // The work that it did is done, not given up.
    bool HasCompleted() const;
    void ShowChange() const;
    // Offers what the player can do with a building in that state.
    void UpdateCityHeadState(StateModelType state);
    void CloseCityHeadState();

    // Of the last time that the player saw it.
    int32_t _lastActorState, _lastWeaponType;
    Ref<PanelCityHeadState> _panelCityHeadState;
};
