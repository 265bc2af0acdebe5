#include "client/profile/seasons/PanelSeasonHistory.h"

#include "client/core/Session.h"
#include "client/profile/rankings/Places.h"
#include "client/profile/seasons/PanelSeasonHistoryItem.h"
#include "client/ui/SkeinTools.h"
#include "client/ui/UIManager.h"

PANEL(PanelSeasonHistory, nodes(SeasonList), clicks(OnCloseClick), controllers(IsEmpty));

void PanelSeasonHistory::SetData(int64_t roleId)
{
    _roleId = roleId;
    SendProtocol();
    SocketWorker::Instance()->SendHttpProtocol<LobbyCompetitionRoleRanklistHistoryReq>(
        {.roleId = roleId, ._sessionId = Session::SessionId});
}

void PanelSeasonHistory::Start()
{
    Listen<LobbyCompetitionRoleRanklistHistoryRep>(&PanelSeasonHistory::OnLobbyCompetitionRoleRanklistHistoryRep);
    SetStart();
}

void PanelSeasonHistory::OnLobbyCompetitionRoleRanklistHistoryRep(
    const LobbyCompetitionRoleRanklistHistoryRep::Data& reply)
{
    if (reply.roleId != _roleId) return;
    UIManager::Instance()->EndWaiting();
    const Places<RoleRankListBean> seasons(reply.rankMap);
    SetPage("IsEmpty", seasons.empty());
    SkeinTools::SetGListData<PanelSeasonHistoryItem>(
        SeasonList, seasons, [](auto& item, const auto& season, int32_t) { item.SetData(season.place, season.bean); });
}
