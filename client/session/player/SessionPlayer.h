/*
 * Joins a component's life to the PlayerState interface, so that shared windows reach the player's
 * purse and the battle's camera without knowing the session behind them.
 */
#pragma once

#include "client/ui/PlayerState.h"
#include "protocol/messages/lobby/login.h"

// The player's role, for the shared windows.
class SessionPlayer : public Component, public PlayerState {
public:
    Purse GetPurse() override;
    void RequestPurse() override;
    void LookAt(Vector2 position) override;

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    void OnLobbySynRoleInfoRep(const LobbySynRoleInfoRep::Data& role);
    static void Take(const LobbySynRoleInfoRep::Data& role);
};
