#include "client/profile/rankings/PanelLeagueRankingItem.h"

#include "client/session/reports/Monitor.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/people/PanelGangFlag.h"

#include <fmt/format.h>

PANEL(PanelLeagueRankingItem,
      nodes(GRankText, GGangFlagLoader, GGangNameText, GLeaderNameText, GMemberText, GScoreList, GScoreText),
      clicks(OnItemClick), controllers(rankChange, rank));

void PanelLeagueRankingItem::SetData(int32_t place, const Shared<GangRankListBean>& bean)
{
    id = place;
    rankBean = bean;
    SkeinPanel::SetData();
}

void PanelLeagueRankingItem::UpdateView()
{
    ShowPlace(id, GRankText);
    ShowChange(rankBean->fluctuate);
    SkeinManager::CreateGLoaderObject<PanelGangFlag>(GGangFlagLoader)->SetData(rankBean->gangFlagBean);
    GGangNameText->SetText(rankBean->gangName());
    GLeaderNameText->SetText(rankBean->leaderName());
    GMemberText->SetText(fmt::format("{}/{}", rankBean->curMemberCnt, rankBean->maxMemberCnt));
    PanelGangFlag::UpdateScoreLevelView(GScoreList, rankBean->gangFlagBean.scoreLevel);
    GScoreText->SetText(std::to_string(rankBean->battlescore));
}

void PanelLeagueRankingItem::OnItemClick(ui::Event&)
{
    Monitor::context.gangContext = {rankBean->gangId, rankBean->gangName()};
    const bool withBattlefield = false;
    UIManager::Instance()->OpenPanel("PanelGangInfo", rankBean->gangId, withBattlefield);
}
