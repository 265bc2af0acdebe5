#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "protocol/messages/lobby/login.h"
#include "protocol/messages/ls/role.h"

// What is known of the player's login, for every room below client/session, which writes it.
class Session {
public:
    // Goes with the lobby's requests. Empty when the player is not logged in.
    static std::string SessionId;
    static bool IsLogined() { return !SessionId.empty(); }

    // How far the servers' calendar, as players see it, is ahead of UTC.
    static int32_t ServerTimeOffsetHours;

    // The lobby's answer to the login. None before.
    static Shared<LobbyLoginRep::Data> RoleData;
    // The battle that the player is in, enters or was in last. None before the lobby was there for the first time.
    static Shared<EnterBattleFromLobbyReq::Data> EnterBattleData;

    // The client starts anew: whoever outlives the scenes ends what is under way for the player.
    static Event<>& Restarting();

    // The controllers of the lobby's scene and of the battle's, while these scenes are there.
    static Ref<Component> Lobby;
    static Ref<Component> Battle;
};
