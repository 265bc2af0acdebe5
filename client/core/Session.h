#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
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
    // The account that the device remembers; empty before the first login.
    static std::string CurrentAccount();
    static inline bool IsNewAccount = false; // it has logged in for the first time
    static int64_t RoleId() { return EnterBattleData ? EnterBattleData->roleId : 0; }
    // The battle that the player is in, enters or was in last. None before the lobby was there for the first time.
    static Shared<EnterBattleFromLobbyReq::Data> EnterBattleData;

    static bool IsTeachBattle; // the map is shown whole, without a battle server

    // The controllers of the lobby's scene and of the battle's, while these scenes are there.
    static Ref<Component> Lobby;
    static Ref<Component> Battle;
};
