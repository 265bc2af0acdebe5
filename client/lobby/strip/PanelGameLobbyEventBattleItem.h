#pragma once

#include "client/lobby/strip/PanelGameLobbyRoleBattleItem.h"

// The button for events.
class PanelGameLobbyEventBattleItem : public PanelGameLobbyRoleBattleItem {};
