/*
 * Asks the lobby for the seasons in which a role was ranked and lists them once the reply is
 * there. SetData only sends the question; the rows are made in the reply handler.
 */
#include "client/profile/seasons/PanelSeasonHistory.h"

#include "client/profile/rankings/Places.h"
#include "client/profile/seasons/PanelSeasonHistoryItem.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelSeasonHistory, nodes(SeasonList), clicks(OnCloseClick), controllers(IsEmpty));

void PanelSeasonHistory::SetData(int64_t roleId)
{
    AskToShow<LobbyCompetitionRoleRanklistHistoryReq, LobbyCompetitionRoleRanklistHistoryRep>(
        this, {.roleId = roleId}, &PanelSeasonHistory::OnLobbyCompetitionRoleRanklistHistoryRep);
}

void PanelSeasonHistory::OnLobbyCompetitionRoleRanklistHistoryRep(
    const LobbyCompetitionRoleRanklistHistoryRep::Data& reply)
{
    // The reply's map is keyed by season, so "place" stands for the season's id here, not for a
    // rank.
    const Places<RoleRankListBean> seasons(reply.rankMap);
    SetPage("IsEmpty", seasons.empty());
    SkeinTools::SetGListData<PanelSeasonHistoryItem>(
        SeasonList, seasons, [](auto& item, const auto& season, int32_t) { item.SetData(season.place, season.bean); });
}
