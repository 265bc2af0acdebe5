#pragma once

#include "engine/object/Routine.h"

#include <string>

// What windows set going in the player's session. client/session fills it in; without one nothing happens.
class SessionActions {
public:
    virtual ~SessionActions() = default;

    // The client starts anew. The start scene first shows the message, if there is one.
    virtual void Reload() = 0;
    virtual void Reload(const std::string& title, const std::string& text, const std::string& button) = 0;
    // Back into the battle whose connection was lost.
    virtual engine::Routine ReLogin() = 0;
    virtual void ReturnLobby() = 0;
    // Whether the help desk can be reached before the login.
    virtual bool HasContactUs() = 0;
    virtual void ShowContactUs() = 0;

    static SessionActions& Current();
    // None takes it away again.
    static void Set(SessionActions* actions);
};
