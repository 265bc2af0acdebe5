/*
 * Draws one season of a role's history with its name, the rank and the rating reached there.
 */
#include "client/profile/seasons/PanelSeasonHistoryItem.h"

#include "client/profile/seasons/Seasons.h"
#include "client/ui/panels/ShowIcon.h"

#include <algorithm>

PANEL(PanelSeasonHistoryItem, nodes(IconLoader, NameText, SeasonNameText, RankText), clicks(), controllers(star));

void PanelSeasonHistoryItem::SetData(int32_t season, const Shared<RoleRankListBean>& row)
{
    _seasonId = season;
    _bean = row;
    SkeinPanel::SetData();
}

void PanelSeasonHistoryItem::UpdateView()
{
    constexpr int32_t Stars = 5;
    // The rating is null without stars or when none is found for the season. Then the star page is
    // 0 and both name and icon stay empty, while season and rank still show.
    const CompetitionSeasonRating* rating = _bean->star > 0 ? Seasons::RatingOf(_seasonId, _bean->starId) : nullptr;
    SeasonNameText->SetText(Seasons::NameOf(_seasonId));
    RankText->SetText(std::to_string(_bean->rank));
    // More than 5 stars show as 5: 3 gives page 3, 7 gives page 5.
    SetPage("star", rating ? std::min(_bean->star, Stars) : 0);
    NameText->SetText(rating ? rating->name() : "");
    ShowIcon(IconLoader, rating ? rating->icon() : "");
}
