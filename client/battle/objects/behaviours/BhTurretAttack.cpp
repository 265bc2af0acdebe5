/*
 * Keeps updating while the turret attacks, and otherwise sets its current model to idle.
 */
#include "client/battle/objects/behaviours/BhTurretAttack.h"

void BhTurretAttack::CheckAttackState()
{
    if (IsAttacking())
        KeepUpdating();
    else if (const auto presenter = _actor.CurrentPresenter())
        presenter->PlayIdle();
}
