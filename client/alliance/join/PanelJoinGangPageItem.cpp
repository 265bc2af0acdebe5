/*
 * Fills a row for an alliance of the lobby: the common fields go through GangRow, then come the
 * stars and the level.
 */
#include "client/alliance/join/PanelJoinGangPageItem.h"

#include "client/ui/people/PanelGangFlag.h"

PANEL(PanelJoinGangPageItem,
      nodes(RankText, BadgeLoader, GangNameText, LeaderNameText, MemberText, ScoreText, RequirementText, ScoreList,
            LevelText),
      clicks(), controllers(Contro_Rank, Contro_IsApply));

// The index is unused: the rank shown is the one the lobby sent, not the place in the list.
void PanelJoinGangPageItem::SetData(int32_t, const Shared<LobbyGangRank>& gang)
{
    _lobbyGangRankInfo = gang;
    SkeinPanel::SetData();
}

void PanelJoinGangPageItem::UpdateView()
{
    const LobbyGangRank& gang = *_lobbyGangRankInfo;
    ShowRank(gang.rankId);
    Show({gang.gangId, gang.gangName(), gang.leaderName(), gang.gangersNum, gang.gangersMax, gang.score,
          gang.gangFlagBean, gang.applyState, gang.applyStrategy, gang.applyLimitLevel});
    PanelGangFlag::UpdateScoreLevelView(ScoreList, gang.gangFlagBean.scoreLevel);
    LevelText->SetText(std::to_string(gang.gangLevel));
}
