/*
 * Adds to the common application row what the lobby's kind brings besides: the level, the battle
 * score level and the rank.
 */
#include "client/alliance/lobby/PanelLobbyGangApprovalItem.h"

PANEL(PanelLobbyGangApprovalItem, nodes(Name, Rank, Level, BattleScoreLevel, Head),
      clicks(OnItemBtYesClick, OnItemBtNoClick));

void PanelLobbyGangApprovalItem::UpdateView()
{
    ApplicationRow::UpdateView();
    SkeinTools::SetRoleLevelData(Level, _apply->level);
    SkeinTools::SetRoleBattleLevelData(BattleScoreLevel, _apply->battleScoreLevel);
    ShowRank(_apply->gameLevel);
}
