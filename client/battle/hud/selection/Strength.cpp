#include "client/battle/hud/selection/Strength.h"

#include "client/battle/objects/ActorManager.h"
#include "client/battle/troops/PanelSelectTroopList.h"

std::optional<Strength> Strength::Of(const MapObjId& id)
{
    if (const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(id)) {
        const auto& state = actor->Attr().objAttr;
        return Strength{actor->InstLevel(), state.curHp, state.maxHp};
    }
    if (const GroupArmy* army = PanelSelectTroopList::Find(id)) return Strength{army->level, army->curHp, army->maxHp};
    return {};
}
