#include "client/lobby/strip/PanelGameLobbyTiantiBattleItem.h"

#include "client/core/texts/Localization.h"
#include "client/ui/Countdown.h"

PANEL(PanelGameLobbyTiantiBattleItem, nodes(State, Time1, Time2, BattleName, BattleId), controllers(title_Change));

void PanelGameLobbyTiantiBattleItem::UpdateView()
{
    PanelGameLobbyRoleBattleItem::UpdateView();
    if (_data->seasonState == 1)
        return Countdown::Show(State, _data->startFightTime, AskAnew, Countdown::In("LOBBY_LADDER_NEXT"));
    Countdown::Stop(State);
    State->SetText(_data->seasonState == 0 ? Localization::Get("PanelTianti_Tip1") : "");
}
