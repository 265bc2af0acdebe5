#pragma once

#include "client/battle/objects/behaviours/BhAttack.h"

// Guns in the stance in which they bombard what they can't see.
class BhCannonade : public BhAttack {
public:
    using BhAttack::BhAttack;

protected:
    bool IsAttacking() const override;
    void CheckAttackState() override;
    bool ShootsBlindly() const override { return true; }
    bool TurnTo(Vector3 place) override;
};
