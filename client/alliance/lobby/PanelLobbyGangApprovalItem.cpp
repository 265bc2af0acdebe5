#include "client/alliance/lobby/PanelLobbyGangApprovalItem.h"

PANEL(PanelLobbyGangApprovalItem, nodes(Name, Rank, Level, BattleScoreLevel, Head),
      clicks(OnItemBtYesClick, OnItemBtNoClick));

void PanelLobbyGangApprovalItem::UpdateView()
{
    ApplicationRow::UpdateView();
    SkeinTools::SetRoleLevelData(Level, apply->level);
    SkeinTools::SetRoleBattleLevelData(BattleScoreLevel, apply->battleScoreLevel);
    ShowRank(apply->gameLevel);
}
