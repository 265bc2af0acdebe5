#pragma once

#include "client/battle/objects/behaviours/BhAttack.h"

// A building that shoots: it stands still, and its model turns the guns.
class BhTurretAttack : public BhAttack {
public:
    using BhAttack::BhAttack;

protected:
    bool ShootsBlindly() const override { return true; }
    bool TurnTo(Vector3) override { return true; }
};
