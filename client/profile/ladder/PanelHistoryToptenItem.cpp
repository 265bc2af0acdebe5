/*
 * Draws one row of a past season's ranking: SetData keeps the place and the record, and UpdateView
 * writes them to the widgets.
 */
#include "client/profile/ladder/PanelHistoryToptenItem.h"

#include "client/core/Session.h"
#include "client/ui/panels/SkeinTools.h"

PANEL(PanelHistoryToptenItem,
      nodes(GRankText, GIconLoader, GNameText, GGangNameText, GRankLabel, GRecordLabel, GIntegralText), clicks(),
      controllers(rank, OnRanking));

void PanelHistoryToptenItem::SetData(int32_t place, const Shared<SeasonAchievementKing>& info)
{
    _index = place;
    _info = info;
    SkeinPanel::SetData();
}

void PanelHistoryToptenItem::UpdateView()
{
    ShowPlace(_index, GRankText);
    // Sets the player's own row apart by comparing role ids.
    SetPage("OnRanking", _info->roleId == Session::RoleId());
    SkeinTools::LoadCharacterIcon(GIconLoader, _info->head(), _info->headFrame);
    GNameText->SetText(_info->name());
    GGangNameText->SetText(_info->gangName());
    SkeinTools::SetRoleLevelData(GRankLabel, _info->level);
    SkeinTools::SetRoleBattleLevelData(GRecordLabel, _info->battleScore);
    // The season's score, as distinct from the battle score above.
    GIntegralText->SetText(std::to_string(_info->seasonScore));
}
