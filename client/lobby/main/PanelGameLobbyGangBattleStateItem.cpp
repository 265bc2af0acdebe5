/*
 * Adds the alliance league's season line to the button that the base class draws, either a notice
 * or a countdown.
 */
#include "client/lobby/main/PanelGameLobbyGangBattleStateItem.h"

#include "client/core/texts/Localization.h"
#include "client/core/time/UtilityTools.h"
#include "toolkit/widgets/Text.h"

PANEL(PanelGameLobbyGangBattleStateItem, nodes(State, Time1, Time2, BattleName, BattleId), controllers(title_Change));

void PanelGameLobbyGangBattleStateItem::UpdateView()
{
    PanelGameLobbyRoleBattleItem::UpdateView();
    UpdateSeasonInfo();
}

void PanelGameLobbyGangBattleStateItem::UpdateSeasonInfo()
{
    // In state 2 the season's start counts, otherwise the next fight or round. With startFightTime
    // 5000 and serverCurTime 1400, 3600 seconds are shown.
    const int64_t next = _data->seasonState == 2 ? _data->startFightTime : _data->NextTime();
    if (_data->seasonState == 1)
        State->SetText(Localization::Get("PanelSeason_Tip2"));
    else if (next > _data->serverCurTime)
        State->Fill({UtilityTools::SetTimeText(next - _data->serverCurTime)});
    else
        State->SetText("");
}
