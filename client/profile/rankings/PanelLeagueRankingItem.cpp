/*
 * Fills an alliance's row from a shared bean and opens the alliance's panel on a tap. SetData
 * keeps place and bean, UpdateView draws from them, and OnItemClick takes the id from the same
 * bean.
 */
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
    _id = place;
    // Must not be null, as UpdateView and OnItemClick dereference it.
    _rankBean = bean;
    SkeinPanel::SetData();
}

void PanelLeagueRankingItem::UpdateView()
{
    ShowPlace(_id, GRankText);
    ShowChange(_rankBean->fluctuate);
    SkeinManager::CreateGLoaderObject<PanelGangFlag>(GGangFlagLoader)->SetData(_rankBean->gangFlagBean);
    GGangNameText->SetText(_rankBean->gangName());
    GLeaderNameText->SetText(_rankBean->leaderName());
    // Current over maximum, so 12 members of 50 read "12/50".
    GMemberText->SetText(fmt::format("{}/{}", _rankBean->curMemberCnt, _rankBean->maxMemberCnt));
    PanelGangFlag::UpdateScoreLevelView(GScoreList, _rankBean->gangFlagBean.scoreLevel);
    GScoreText->SetText(std::to_string(_rankBean->battlescore));
}

void PanelLeagueRankingItem::OnItemClick(ui::Event&)
{
    // Set before the panel opens, so that the context already names this alliance by then.
    Monitor::context.gangContext = {_rankBean->gangId, _rankBean->gangName()};
    const bool withBattlefield = false;
    UIManager::Instance()->OpenPanel("PanelGangInfo", _rankBean->gangId, withBattlefield);
}
