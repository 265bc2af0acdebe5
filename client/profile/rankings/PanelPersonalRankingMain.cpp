/*
 * Requests the player ranking from the lobby and passes the rows and the player's own place on to
 * Show.
 */
#include "client/profile/rankings/PanelPersonalRankingMain.h"

#include "client/ui/waiting/Ask.h"

PANEL(PanelPersonalRankingMain, nodes(GItemList, GMyInfoCom), clicks(), controllers(status, NoContent));

void PanelPersonalRankingMain::Request()
{
    AskToShow<LobbyRoleRanklistReq, LobbyRoleRanklistRep>(this, {}, [this](const LobbyRoleRanklistRep::Data& reply) {
        // Position 0 gives false, position 1 true.
        SetPage("status", reply.selfRankPosition >= 1);
        Show(reply.roleRankListMap, reply.selfRankPosition, reply.selfRankInfo);
    });
}
