#include "client/lobby/strip/PanelGameLobbyGangBattleStateItem.h"

#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/ui/Countdown.h"

PANEL(PanelGameLobbyGangBattleStateItem, nodes(State, Time1, Time2, BattleName, BattleId), controllers(title_Change));

void PanelGameLobbyGangBattleStateItem::UpdateView()
{
    PanelGameLobbyRoleBattleItem::UpdateView();
    UpdateSeasonInfo();
}

void PanelGameLobbyGangBattleStateItem::UpdateSeasonInfo()
{
    const int64_t next = _data->seasonState == 2 ? _data->startFightTime : _data->NextTime();
    if (_data->seasonState != 1 && next > ServerClock::Now())
        return Countdown::Show(State, next, AskAnew, Countdown::In("LOBBY_LEAGUE_NEXT"));
    Countdown::Stop(State);
    State->SetText(_data->seasonState == 1 ? Localization::Get("PanelSeason_Tip2") : "");
}
