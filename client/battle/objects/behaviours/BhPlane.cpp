#include "client/battle/objects/behaviours/BhPlane.h"

#include "client/battle/objects/ActorManager.h"
#include "client/battle/view/PlanePresenter.h"

void BhPlane::HandleOnChanged()
{
    const auto plane = _actor.CurrentPresenter().As<PlanePresenter>();
    if (!plane) return;
    if (!_actor.HasState(MapObjState::ATTACK)) {
        // Whatever it does next, it fires no more.
        if (plane->IsShooting()) plane->PlayIdle();
    } else if (const Ref<Actor> target = ActorManager::Instance()->TryGetActor(_actor.TargetId())) {
        plane->PlayShooting(*target);
    } else if (_actor.HasTarget()) {
        plane->PlayShooting(_actor.TargetLogicPos());
    }
}
