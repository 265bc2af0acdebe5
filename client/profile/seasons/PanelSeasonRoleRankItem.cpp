/*
 * Draws one player's row in a season ranking: place, change, names, score and rating. SetData
 * stores its arguments before it calls the base, as UpdateView reads them from the members.
 */
#include "client/profile/seasons/PanelSeasonRoleRankItem.h"

#include "client/profile/seasons/Seasons.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"

#include <algorithm>

PANEL(PanelSeasonRoleRankItem, nodes(Rank, GangName, RoleName, MedalName, Score, Head, Medal), clicks(),
      controllers(rank, rankChange, start));

void PanelSeasonRoleRankItem::SetData(const Shared<RoleRankListBean>& bean, int32_t position, int32_t season)
{
    _bean = bean;
    _position = position;
    // Ratings are looked up per season, so the same starId needs the season beside it.
    _curSeasonId = season;
    SkeinPanel::SetData();
}

void PanelSeasonRoleRankItem::UpdateView()
{
    ShowPlace(_position, Rank);
    ShowChange(_bean->fluctuate);
    SkeinTools::LoadCharacterIcon(Head, _bean->head(), _bean->headFrame);
    RoleName->SetText(_bean->roleName());
    GangName->SetText(_bean->gangName());
    Score->SetText(std::to_string(_bean->battlescore));
    ShowRating();
}

void PanelSeasonRoleRankItem::ShowRating()
{
    constexpr int32_t Stars = 5;
    const CompetitionSeasonRating* rating = Seasons::RatingOf(_curSeasonId, _bean->starId);
    // Stars are held to 0 to 5, so 7 shows as 5. Without a rating in the config there are no
    // stars, and name and icon are blank.
    SetPage("start", rating ? std::clamp(_bean->star, 0, Stars) : 0);
    MedalName->SetText(rating ? rating->name() : "");
    ShowIcon(Medal, rating ? rating->icon() : "");
}
