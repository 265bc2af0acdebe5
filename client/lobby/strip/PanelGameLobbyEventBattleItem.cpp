/*
 * Binds the event button's nodes and pages; PanelGameLobbyRoleBattleItem does the drawing.
 */
#include "client/lobby/strip/PanelGameLobbyEventBattleItem.h"

PANEL(PanelGameLobbyEventBattleItem, nodes(Time1, Time2, BattleName, BattleId), controllers(title_Change));
