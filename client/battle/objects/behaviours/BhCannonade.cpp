/*
 * Reuses the updates of BhAttack for the state SpecialBehavior2; its check asks for a
 * TroopsPresenter but, unlike the base, not for a target.
 */
#include "client/battle/objects/behaviours/BhCannonade.h"

#include "client/battle/view/TroopsPresenter.h"

bool BhCannonade::IsAttacking() const
{
    return _actor.HasState(MapObjState::SpecialBehavior2) && _actor.CurrentPresenter().As<TroopsPresenter>();
}

void BhCannonade::CheckAttackState()
{
    if (!IsAttacking()) return;
    // The cast can't fail here, since IsAttacking has just tested it.
    _actor.CurrentPresenter().As<TroopsPresenter>()->EnterCannonade();
    KeepUpdating();
}

// At once.
bool BhCannonade::TurnTo(Vector3 place)
{
    const Vector3 way = place - _actor.TransformPos();
    if (way.x * way.x + way.z * way.z > 0.1f) _actor.SetTransformRot(LookAlong({way.x, 0, way.z}));
    return true;
}
