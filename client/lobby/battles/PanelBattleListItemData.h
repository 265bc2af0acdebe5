#pragma once

#include "client/names.h"
#include "protocol/messages/lobby/battle.h"

namespace qv {
struct Battlefield;
}

// What the main button of a card in the list of battles leads to.
enum class BtnState {
    RoleBattle, // the role queues alone
    CreateRoom,
    JoinRoom,
    ViewRoom, // the role is in it
    JoinBattle,
    EnterBattle,
    QuitQueue,
    BattleFinish,
    None,
};

// What one card shows.
struct PanelBattleListItemData {
    const Battlefield* bf = nullptr;
    Shared<LobbyBattles> lobbyBattles;
    BtnState btnState = BtnState::None;
};
