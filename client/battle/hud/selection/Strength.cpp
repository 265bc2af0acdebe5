/*
 * Reads an object's level and hit points from its actor on the map, so the answer is only as
 * recent as that actor.
 */
#include "client/battle/hud/selection/Strength.h"

#include "client/battle/objects/ActorManager.h"

std::optional<Strength> Strength::Of(const MapObjId& id)
{
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(id);
    if (!actor) return {};
    const auto& state = actor->Attr().objAttr;
    return Strength{actor->InstLevel(), state.curHp, state.maxHp};
}
