/*
 * Adds exp and battle score to the row that RoleRankingItem draws.
 */
#include "client/profile/rankings/PanelPersonalRankingItem.h"

PANEL(PanelPersonalRankingItem,
      nodes(GRankText, GIconLoader, GRoleNameText, GGangNameText, GLevelLabel, GExpText, GRatingGradeLabel, GScoreText),
      clicks(OnItemClick), controllers(rankChange, rank, IsSelected));

void PanelPersonalRankingItem::UpdateView()
{
    // The base draws place, trend, names and levels; without it only two texts would change.
    RoleRankingItem::UpdateView();
    GExpText->SetText(std::to_string(RankBean().exp));
    GScoreText->SetText(std::to_string(RankBean().battlescore));
}
