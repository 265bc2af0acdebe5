/*
 * Adds the ladder's season to the button that the base class draws. State shows the time left when
 * seasonState is 1, a tip when it is 0, and nothing otherwise.
 */
#include "client/lobby/main/PanelGameLobbyTiantiBattleItem.h"

#include "client/core/texts/Localization.h"
#include "client/core/time/UtilityTools.h"
#include "toolkit/widgets/Text.h"

PANEL(PanelGameLobbyTiantiBattleItem, nodes(State, Time1, Time2, BattleName, BattleId), controllers(title_Change));

void PanelGameLobbyTiantiBattleItem::UpdateView()
{
    PanelGameLobbyRoleBattleItem::UpdateView();
    if (_data->seasonState == 1)
        State->Fill({UtilityTools::SetTimeText(_data->startFightTime - _data->serverCurTime)});
    else
        State->SetText(_data->seasonState == 0 ? Localization::Get("PanelTianti_Tip1") : "");
}
