/*
 * Pairs replies with questions by order alone: Ask appends, and OnReply takes the oldest for each
 * reply, so requests sent past Ask would shift the pairs.
 */
#include "client/battle/hud/selection/MapObjInfo.h"

#include "client/core/SocketWorker.h"
#include "engine/Clock.h"

// A question that is older was lost with its connection, or its object was gone.
static constexpr double Patience = 5;

Ref<MapObjInfo> MapObjInfo::_instance;

void MapObjInfo::OnCreate()
{
    _instance = this;
    SocketWorker::AddProtListener<LCMapObjInfoRes>(this, &MapObjInfo::OnReply);
}

void MapObjInfo::Ask(const MapObjId& id)
{
    asked.push_back({id, Clock::Now()});
    SocketWorker::Instance()->SendProtocol<CLMapObjInfoReq>({.id = id});
}

void MapObjInfo::OnReply(const Shared<LCMapObjInfoRes::Data>& reply)
{
    // The oldest is in front, so the first recent question ends the search.
    while (!asked.empty() && asked.front().time < Clock::Now() - Patience)
        asked.pop_front();
    if (asked.empty()) return;
    const MapObjId id = asked.front().id;
    asked.pop_front();
    OnInfo.Raise(id, reply);
}
