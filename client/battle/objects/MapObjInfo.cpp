#include "client/battle/objects/MapObjInfo.h"

#include "client/battle/objects/ActorManager.h"
#include "client/core/network/SocketWorker.h"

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

// One about the object before may still come.
void MapObjInfo::OnReply(const Shared<LCMapObjInfoRes::Data>& reply)
{
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(_asked);
    if (!actor || reply->weaponId == 0 || reply->weaponId == actor->WeaponType()) OnInfo.Raise(_asked, reply);
}
