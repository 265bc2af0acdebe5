#pragma once

#include "client/core/Session.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/login.h"
#include "protocol/messages/ls/login.h"

#include <string>

// The player's session with the lobby, from the lobby's address to the login. It outlives the scenes; what is known by
// it stands in Session. The lobby's scene begins it, and a battle renews it.
class LobbySession : public Component, public Session {
public:
    // In the lobby's scene, from one step to the next.
    static void RequestDataUrl(const std::string& hostIp, int32_t port);
    static void ShowLoginPanel();
    static void RequestCreateRole();
    // Without a login token it makes one.
    static void RequestLogin(int64_t roleId, const std::string& sessionID);

    // A new session for a player who is in a battle.
    static void InitLobbyData(const LobbyLoginRep::Data& data);
    // Else somebody else has logged in with the role, or the server has forgotten it.
    static bool IsOfSession(const LobbySynPoolRep::Data& reply);
    // Starts anew and shows the text of the key.
    static void ReLoginForError(const std::string& code);

    // How the lobby's next scene begins: straight back into the lobby, with another account, or with a choice of
    // servers.
    static inline bool BackFromeBattle = false;
    static inline bool IsChangeAccountLogin = false;
    static inline bool ShowDebugServers = false;
    static inline bool IsLoginLobbySuccess = false; // the player is past the start screen
    static inline bool IsFirstLogin = false;        // the role is new
    static inline std::string MonitorSessionId;

protected:
    void OnCreate() override;
    // The role is in the lobby.
    virtual void OnLogin() = 0;
    static inline bool _isNewRole = false; // this scene has asked for it

private:
    void OnDataURLRep(const Shared<DataURLRep::Data>& reply);
    void OnLobbyCreateRoleRep(const LobbyCreateRoleRep::Data& reply);
    void OnLobbyLoginRep(const Shared<LobbyLoginRep::Data>& reply);
    void OnPaused(bool paused);
};
