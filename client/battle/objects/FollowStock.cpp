#include "client/battle/objects/FollowStock.h"

#include "client/battle/objects/ActorManager.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/panels/ShownData.h"

#include <algorithm>

void FollowUntilLost(Component& window, std::function<MapObjId()> object)
{
    ActorManager::Instance()->OnGone.Add(&window, [&window, object](const std::vector<MapObjId>& gone) {
        if (std::ranges::count(gone, object()) == 0) return;
        PlayerManager::Instance()->OnSynMainPlayer.RemoveAll(&window);
        if (!ShownData::IsAsking(window)) ShownData::Forget(window);
    });
}

void FollowStock(Component& window, std::function<MapObjId()> object, std::function<void()> ask)
{
    PlayerManager::Instance()->OnSynMainPlayer.Add(&window, std::move(ask));
    FollowUntilLost(window, std::move(object));
}
