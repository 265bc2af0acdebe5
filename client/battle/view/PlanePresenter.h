#pragma once

#include "client/battle/view/BasePresenter.h"

// Aircraft. They can't stand still: while their object does, the model flies in loops around it, and fires when its
// nose or its bomb bay is at the target.
class PlanePresenter : public BasePresenter {
public:
    PlanePresenter();

    // Units a second; faster in a fight.
    float _flySpeed = 20;
    // The part that leans into the turns.
    Ref<Object> _modelTransform;

    bool CanHit(const ShootingParams& weapon, Vector3 place) const override;

    void LateUpdate() override;

private:
    void Fly(float seconds);
    void Return(float seconds);
    void Lean(float degrees, float seconds);

    float bank = 0;
};
