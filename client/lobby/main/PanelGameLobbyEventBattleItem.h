#pragma once

#include "client/lobby/main/PanelGameLobbyRoleBattleItem.h"

// The button for events.
class PanelGameLobbyEventBattleItem : public PanelGameLobbyRoleBattleItem {};
