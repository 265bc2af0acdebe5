/*
 * Sends requests for a map object's details and passes each accepted reply on under the id that
 * was asked for last.
 */
#include "client/battle/objects/MapObjInfo.h"

#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/IsGenuine.h"
#include "client/core/network/SocketWorker.h"
#include "client/session/reports/Monitor.h"

Ref<MapObjInfo> MapObjInfo::_instance;

void MapObjInfo::OnCreate()
{
    _instance = this;
    SocketWorker::AddProtListener<LCMapObjInfoRes>(this, &MapObjInfo::OnReply);
}

void MapObjInfo::Ask(const MapObjId& id)
{
    _asked = id;
    SocketWorker::Instance()->SendProtocol<CLMapObjInfoReq>({.id = id});
}

void MapObjInfo::OnReply(const Shared<LCMapObjInfoRes::Data>& reply)
{
    if (!IsGenuine(*reply)) Monitor::DataChanged("LCMapObjInfoRes hash changed", "armedForces", reply->weaponId);
    // One about the object before may still come.
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(_asked);
    // Drops a reply only if the object is known and the reply names another weapon: 403 for an
    // object of 402 is dropped. A weapon of 0, or an object that isn't there, lets it pass.
    if (!actor || reply->weaponId == 0 || reply->weaponId == actor->WeaponType()) OnInfo.Raise(_asked, reply);
}
