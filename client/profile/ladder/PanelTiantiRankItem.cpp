/*
 * Draws one row of the present ladder from the place and the record that SetData keeps, and marks
 * the row whose role id is the player's.
 */
#include "client/profile/ladder/PanelTiantiRankItem.h"

#include "client/core/Session.h"
#include "client/ui/panels/SkeinTools.h"

PANEL(PanelTiantiRankItem, nodes(GRankText, GIconLoader, GNameText, GGangNameText, GRankLabel, GScoreText), clicks(),
      controllers(Contro_Rank, OnRanking));

void PanelTiantiRankItem::SetData(int32_t place, const Shared<RoleScoreIncreaseRankListBean>& info)
{
    _index = place;
    _info = info;
    SkeinPanel::SetData();
}

void PanelTiantiRankItem::UpdateView()
{
    // Names the controller because this panel declares it as Contro_Rank, while
    // PanelHistoryToptenItem has one called rank.
    ShowPlace(_index, GRankText, "Contro_Rank");
    SetPage("OnRanking", _info->roleId == Session::RoleId());
    SkeinTools::LoadCharacterIcon(GIconLoader, _info->head(), _info->headFrame);
    GNameText->SetText(_info->roleName());
    GGangNameText->SetText(_info->gangName());
    SkeinTools::SetRoleLevelData(GRankLabel, _info->level);
    GScoreText->SetText(std::to_string(_info->score));
}
