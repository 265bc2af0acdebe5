#include "client/battle/objects/behaviours/BhPlane.h"

#include "client/battle/objects/ActorManager.h"

void BhPlane::HandleOnChanged()
{
    const auto presenter = _actor.CurrentPresenter();
    if (!presenter || !_actor.HasTarget() || !_actor.HasState(MapObjState::ATTACK)) return;
    if (const Ref<Actor> target = ActorManager::Instance()->TryGetActor(_actor.TargetId()))
        presenter->PlayShooting(*target);
    else
        presenter->PlayShooting(_actor.TargetLogicPos());
}
