#include "client/battle/objects/MapObjInfo.h"

#include "client/battle/objects/ActorManager.h"
#include "client/core/network/SocketWorker.h"
#include "client/session/scenes/Game.h"

// How many seconds a slow line may take. An object that has just died is not answered for.
static constexpr double Patience = 15, PatienceForDead = 1;

Ref<MapObjInfo> MapObjInfo::_instance;

void MapObjInfo::OnCreate()
{
    _instance = this;
    SocketWorker::AddProtListener<LCMapObjInfoRes>(this, &MapObjInfo::OnReply);
    Game::OnEnterWorld.Add(this, &MapObjInfo::AskAnew);
}

void MapObjInfo::Ask(const MapObjId& id)
{
    if (_asked)
        _next = id;
    else
        Send(id);
}

void MapObjInfo::Send(const MapObjId& id)
{
    _asked = id;
    _patience.Stop();
    _patience = StartRoutine(GiveUp());
    SocketWorker::Instance()->SendProtocol<CLMapObjInfoReq>({.id = id});
}

void MapObjInfo::SendNext()
{
    _asked.reset();
    _patience.Stop();
    if (const auto id = std::exchange(_next, {})) Send(*id);
}

// The old connection has taken the answer along.
void MapObjInfo::AskAnew()
{
    if (!_next) _next = _asked;
    SendNext();
}

Routine MapObjInfo::GiveUp()
{
    const bool wasThere = ActorManager::Instance()->TryGetActor(*_asked) != nullptr;
    bool hasGone = false;
    for (double waited = 0; waited < Patience && !hasGone; waited += PatienceForDead) {
        co_await Seconds(PatienceForDead);
        hasGone = wasThere && !ActorManager::Instance()->TryGetActor(*_asked);
    }
    After(0, [this, id = *_asked, hasGone] {
        if (hasGone && _next == id) _next.reset();
        SendNext();
        OnNoInfo.Raise(id);
    });
}

void MapObjInfo::OnReply(const Shared<LCMapObjInfoRes::Data>& reply)
{
    if (!_asked) return;
    // One that was given up may still come.
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(*_asked);
    if (actor && reply->weaponId != 0 && reply->weaponId != actor->WeaponType()) return;
    const MapObjId id = *_asked;
    SendNext();
    OnInfo.Raise(id, reply);
}
