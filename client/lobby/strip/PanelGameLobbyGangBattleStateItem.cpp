/*
 * Draws the alliance battle as the base class does, then the league's season. In seasonState 0 it
 * counts down to the coming fight or round; 1 and 2 show a tip, 2 also a countdown.
 */
#include "client/lobby/strip/PanelGameLobbyGangBattleStateItem.h"

PANEL(PanelGameLobbyGangBattleStateItem, nodes(State, Tip, Time1, Time2, BattleName, BattleId), clicks(OnTipClick),
      controllers(title_Change, DescBtn_IsShow));

void PanelGameLobbyGangBattleStateItem::UpdateView()
{
    enum { Played, Over, Ahead };
    PanelGameLobbyRoleBattleItem::UpdateView();
    if (_data->seasonState == Over)
        ShowSeason(0, "", "PanelSeason_Tip2");
    else if (_data->seasonState == Ahead)
        ShowSeason(_data->startFightTime, "LOBBY_LEAGUE_NEXT", "PanelSeason_Tip3");
    else
        ShowSeason(_data->NextTime(), "LOBBY_LEAGUE_NEXT", nullptr);
}
