/*
 * Draws the battle first, then counts down to the next ladder season when seasonState is 1. The
 * tip shows when it is 0; an open season, -1, has neither.
 */
#include "client/lobby/strip/PanelGameLobbyTiantiBattleItem.h"

PANEL(PanelGameLobbyTiantiBattleItem, nodes(State, Tip, Time1, Time2, BattleName, BattleId), clicks(OnTipClick),
      controllers(title_Change, DescBtn_IsShow));

void PanelGameLobbyTiantiBattleItem::UpdateView()
{
    enum { None, Ahead };
    PanelGameLobbyRoleBattleItem::UpdateView();
    ShowSeason(_data->seasonState == Ahead ? _data->startFightTime : 0, "LOBBY_LADDER_NEXT",
               _data->seasonState == None ? "PanelTianti_Tip1" : nullptr);
}
