#include "client/lobby/main/AutoEnterBattle.h"

#include "client/core/Session.h"
#include "client/session/player/LobbyRequest.h"
#include "client/session/scenes/BattleEntry.h"
#include "client/ui/SessionActions.h"
#include "client/ui/waiting/Ask.h"
#include "engine/object/Class.h"
#include "protocol/messages/lobby/battle_room.h"

COMPONENT(AutoEnterBattle);

void AutoEnterBattle::OnCreate()
{
    SocketWorker::AddProtListener<LobbyRequestRes>(this, &AutoEnterBattle::OnLobbyRequestRes);
    SocketWorker::AddProtListener<RoleDoingBattlecopyListRep>(this, &AutoEnterBattle::OnRoleDoingBattlecopyListRep);
}

void AutoEnterBattle::Start()
{
    Ask<LobbySingleRoleIntoQueue, LobbyRequestRes>(
        this, {.battlefieldPrototypeId = Session::RoleData->teachBattle.battleId}, [](const auto&) {},
        [this](int32_t refusal) {
            if (refusal == 0) AskSoon();
        });
}

void AutoEnterBattle::OnLobbyRequestRes(const LobbyRequestRes::Data& result)
{
    constexpr int32_t AlreadyQueued = 243;
    if (isEntering || result.reqType != LobbySingleRoleIntoQueue::PROTOCOL_TYPE) return;
    if (result.ret == 0 || result.ret == AlreadyQueued)
        AskSoon();
    else
        SessionActions::Current().Reload();
}

void AutoEnterBattle::AskSoon()
{
    next.Stop();
    next = After(5, [] { LobbyRequest<RoleDoingBattlecopyListReq>(); });
}

void AutoEnterBattle::OnRoleDoingBattlecopyListRep(const RoleDoingBattlecopyListRep::Data& reply)
{
    if (isEntering) return;
    if (reply.battlecopyList.empty()) return AskSoon();
    const LobbyBattlecopyBean& battle = *reply.battlecopyList.front();
    if (battle.ip().empty() || battle.id < 1) return AskSoon();
    next.Stop();
    isEntering = true;
    BattleEntry::Instance()->EnterBattleScene(battle);
}
