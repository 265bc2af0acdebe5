#pragma once

#include "client/names.h"
#include "protocol/messages/lobby/battle.h"

namespace qv {
struct Battlefield;
}

// What the main button of a card in the list of battles leads to.
enum class BtnState {
    ReturnBattle,
    BattleFinish,
    RoleBattle, // the role queues alone
    QuitQueue,
    CreateRoom,
    JoinRoom,
    ViewRoom, // the role is in it
    EnterBattle,
    JoinBattle,
    None,
};

// What one card shows.
struct PanelBattleListItemData {
    const Battlefield* bf = nullptr;
    Shared<LobbyBattles> lobbyBattles;
    BtnState btnState = BtnState::None;
};
