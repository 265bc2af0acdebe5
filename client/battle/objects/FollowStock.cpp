#include "client/battle/objects/FollowStock.h"

#include "client/battle/objects/ActorManager.h"
#include "client/session/player/PlayerManager.h"

#include <algorithm>

void FollowStock(Component& window, std::function<MapObjId()> object, std::function<void()> ask)
{
    PlayerManager::Instance()->OnSynMainPlayer.Add(&window, std::move(ask));
    ActorManager::Instance()->OnGone.Add(&window, [&window, object](const std::vector<MapObjId>& gone) {
        if (std::ranges::count(gone, object()) > 0) PlayerManager::Instance()->OnSynMainPlayer.RemoveAll(&window);
    });
}
