/*
 * Draws an alliance's row in the season ranking, both in the list and for the player's own
 * alliance. SetData stores the values first, because UpdateView takes everything from the members;
 * the bean must not be null.
 */
#include "client/profile/seasons/PanelSeasonGangRankItem.h"

#include "client/session/player/PlayerShortcuts.h"
#include "client/ui/people/PanelGangFlag.h"

PANEL(PanelSeasonGangRankItem, nodes(Rank, GangName, LeaderName, Score, MedalName, Icon, StartList), clicks(),
      controllers(rank, rankChange));

void PanelSeasonGangRankItem::SetData(const Shared<GangRankListBean>& bean, int32_t position)
{
    _bean = bean;
    _position = position;
    SkeinPanel::SetData();
}

void PanelSeasonGangRankItem::UpdateView()
{
    ShowPlace(_position, Rank);
    ShowChange(_bean->fluctuate);
    Icon->SetIcon(GameUtils::BadgeIcon(_bean->gangFlagBean.gangIcon()));
    GangName->SetText(_bean->gangName());
    LeaderName->SetText(_bean->leaderName());
    Score->SetText(std::to_string(_bean->battlescore));
    // A single call serves both widgets: it is given the star list to update and returns the
    // medal's name for the same score level.
    MedalName->SetText(PanelGangFlag::UpdateScoreLevelView(StartList, _bean->gangFlagBean.scoreLevel));
}
