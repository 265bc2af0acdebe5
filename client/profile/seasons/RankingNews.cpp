/*
 * Tells a player in the lobby of a changed place and of a season's end. Start listens for both
 * replies and starts a routine that waits for the screen and then sends the requests. The season
 * found before the second request is kept in _seasonEndPoppId until its reply opens the popup.
 */
#include "client/profile/seasons/RankingNews.h"

#include "client/core/Session.h"
#include "client/profile/rankings/PanelCadetChangeDialog.h"
#include "client/profile/seasons/PanelSeasonendPop.h"
#include "client/ui/panels/ISkeinPanel.h"
#include "client/ui/panels/PopGuidePanelManager.h"
#include "client/ui/waiting/Ask.h"
#include "engine/Log.h"

void RankingNews::Start()
{
    // The listeners come before the routine, so that they are in place when its requests are
    // answered.
    SocketWorker::AddProtListener<LobbyNoobRankChangeRep>(this, &RankingNews::OnLobbyNoobRankChangeRep);
    SocketWorker::AddProtListener<LobbySeasonEndRankRep>(this, &RankingNews::OnLobbySeasonEndRankRep);
    StartRoutine(TellInLobby());
}

// The screen is there before the player has gone on from the start screen.
Routine RankingNews::TellInLobby()
{
    co_await Seconds(3);
    co_await Until([screen = Owner().Get<ISkeinPanel>()] { return screen->Panel->IsShown(); });
    LobbyRequest<LobbyNoobRankChangeReq>();
    CheckShowSeasonPop();
    Log::Info("roleId:{}   gangId:{}", Session::RoleId(), Session::EnterBattleData->gangId);
}

void RankingNews::OnLobbyNoobRankChangeRep(const LobbyNoobRankChangeRep::Data& change)
{
    // Both places must be real and differ: 5 to 3 opens the dialog, while 0 to 3, a first entry,
    // does not.
    if (change.oldRank < 1 || change.newRank < 1 || change.oldRank == change.newRank) return;
    const auto dialog = UIManager::Instance()->AddPopupPanel<PanelCadetChangeDialog>();
    dialog->SetData(change);
    PopGuidePanelManager::Instance()->AddLobbyPopPanel(LobbyPopPanelOrder::PanelCadetChangeDialog, &dialog->Owner());
}

void RankingNews::CheckShowSeasonPop()
{
    // Kept for the reply handler, which takes the season from here.
    _seasonEndPoppId = PanelSeasonendPop::FindSeason();
    if (_seasonEndPoppId == 0) return;
    // This may run much later, when the component is gone, hence the test of the reference.
    UIManager::Instance()->WhenFree("season end", [self = Ref(this)] {
        if (self) LobbyRequest<LobbySeasonEndRankReq>();
    });
}

void RankingNews::OnLobbySeasonEndRankRep(const LobbySeasonEndRankRep::Data& reached)
{
    UIManager::Instance()->AddPopupPanel<PanelSeasonendPop>()->SetData(reached, _seasonEndPoppId);
}
