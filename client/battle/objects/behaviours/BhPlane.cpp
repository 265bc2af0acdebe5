/*
 * Turns the attack state into orders for the plane's model, aiming at the target itself if it is
 * known here.
 */
#include "client/battle/objects/behaviours/BhPlane.h"

#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/behaviours/BhMove.h"
#include "client/battle/view/PlanePresenter.h"

void BhPlane::HandleOnChanged()
{
    const auto plane = _actor.CurrentPresenter().As<PlanePresenter>();
    if (!plane) return;
    const bool guards = _actor.HasState(MapObjState::SpecialBehavior1) && !BhMove::IsMoving(_actor.StateValue());
    if (!_actor.HasState(MapObjState::ATTACK)) {
        // Whatever it does next, it fires no more. Over what it guards it circles.
        if (plane->IsShooting() || (guards && !_actor.HasState(MapObjState::DEAD))) plane->PlayIdle();
    } else if (const Ref<Actor> target = ActorManager::Instance()->TryGetActor(_actor.TargetId())) {
        plane->PlayShooting(*target);
    } else if (_actor.HasTarget()) {
        // The target can't be found among the actors, so the model gets only the place to shoot
        // at.
        plane->PlayShooting(_actor.TargetLogicPos());
    }
}
