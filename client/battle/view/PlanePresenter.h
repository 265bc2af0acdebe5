#pragma once

#include "client/battle/view/BasePresenter.h"

// Aircraft. They can't stand still: where their object would, the model takes it along in loops around the place where
// the server knows it, faster in a fight, and it fires when its nose or its bomb bay comes over its target. On a way
// the object moves by itself.
class PlanePresenter : public BasePresenter {
public:
    PlanePresenter();

    // Units a second; up to three times as fast in a fight.
    float _flySpeed = 20;
    // How sharply it turns while it waits.
    float _rotHover = 0.3f;
    // The part that leans into the turns.
    Ref<Object> _modelTransform;

    bool CanHit(const ShootingParams& weapon, Vector3 place) const override;

    void LateUpdate() override;

private:
    void Fly(float seconds);
    float TurnTowards(Vector3 middle) const;
    void Lean(float degrees, float seconds);

    float _flySpeedFactor = 1;
    bool _fights = false;
    float _bank = 0;
};
