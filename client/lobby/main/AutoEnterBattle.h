#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "protocol/messages/lobby/battle.h"

// Takes a new role straight into the battle where it learns to play, which the lobby's answer to the login names:
// queues it, and enters as soon as the battle has a server.
class AutoEnterBattle : public Component {
protected:
    void OnCreate() override;
    void Start() override;

private:
    void EnterQueue();
    void OnRoleDoingBattlecopyListRep(const RoleDoingBattlecopyListRep::Data& reply);
    void AskForBattle();

    Timer _asking;
    bool _isEntering = false;
};
