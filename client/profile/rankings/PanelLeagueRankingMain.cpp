/*
 * Asks the lobby for the alliance ranking and hands the reply to Show.
 */
#include "client/profile/rankings/PanelLeagueRankingMain.h"

#include "client/ui/waiting/Ask.h"

PANEL(PanelLeagueRankingMain, nodes(GItemList, GMyInfoCom), clicks(), controllers(legion, NoContent));

void PanelLeagueRankingMain::Request()
{
    AskToShow<LobbyGangRanklistReq, LobbyGangRanklistRep>(this, {}, [this](const LobbyGangRanklistRep::Data& reply) {
        // Places count from 1; RankingPage fills the own row by the same limit.
        SetPage("legion", reply.selfGangRankPosition >= 1);
        Show(reply.gangRankListMap, reply.selfGangRankPosition, reply.selfGangRankInfo);
    });
}
