/*
 * Brings the role from the queue into its teaching battle without any click. EnterQueue repeats
 * itself when the lobby is silent; once queued, AskForBattle requests the list of battles after 5
 * seconds, and the listener either asks again or enters. The _isEntering flag keeps replies that
 * come later from entering a second time.
 */
#include "client/lobby/main/AutoEnterBattle.h"

#include "client/core/Session.h"
#include "client/session/scenes/BattleEntry.h"
#include "client/ui/SessionActions.h"
#include "client/ui/waiting/Ask.h"
#include "engine/object/Class.h"
#include "protocol/messages/lobby/battle_room.h"
#include "protocol/messages/lobby/common.h"

COMPONENT(AutoEnterBattle);

void AutoEnterBattle::OnCreate()
{
    SocketWorker::AddProtListener<RoleDoingBattlecopyListRep>(this, &AutoEnterBattle::OnRoleDoingBattlecopyListRep);
}

void AutoEnterBattle::Start()
{
    EnterQueue();
}

void AutoEnterBattle::EnterQueue()
{
    constexpr int32_t Silence = 0, AlreadyQueued = 243;
    Ask<LobbySingleRoleIntoQueue, LobbyRequestRes>(
        this, {.battlefieldPrototypeId = Session::RoleData->teachBattle.battleId},
        [this](const auto&) { AskForBattle(); },
        [this](int32_t reason) {
            // A role already in the queue only has to wait for its battle, just as after a
            // success.
            if (reason == AlreadyQueued) return AskForBattle();
            reason == Silence ? EnterQueue() : SessionActions::Current().Reload();
        });
}

void AutoEnterBattle::AskForBattle()
{
    // Replies to others also lead here, so the pending request is stopped first and one timer at
    // most is left running.
    _asking.Stop();
    _asking = After(5, [this] { AskQuietly<RoleDoingBattlecopyListReq, RoleDoingBattlecopyListRep>(this); });
}

// Replies to others count as well: the strip of battles asks when the lobby has news.
void AutoEnterBattle::OnRoleDoingBattlecopyListRep(const RoleDoingBattlecopyListRep::Data& reply)
{
    if (_isEntering || reply.battlecopyList.empty()) return;
    const LobbyBattlecopyBean& battle = *reply.battlecopyList.front();
    if (battle.ip().empty() || battle.id < 1) return AskForBattle();
    _asking.Stop();
    _isEntering = true;
    BattleEntry::Instance()->EnterBattleScene(battle);
}
