/*
 * Adds the battle score and the days left to the common row of a ranked role.
 */
#include "client/profile/rankings/PanelCadetRankingItem.h"

#include "client/core/time/ServerClock.h"
#include "client/core/time/TimeText.h"
#include "client/core/time/UtilityTools.h"

PANEL(PanelCadetRankingItem,
      nodes(GRankText, GIconLoader, GRoleNameText, GGangNameText, GLevelLabel, GRatingGradeLabel, GPersonalScore,
            GTimeText),
      clicks(OnItemClick), controllers(rankChange, rank, IsSelected));

void PanelCadetRankingItem::SetData(int32_t place, const Shared<RoleRankListBean>& bean, int32_t newcomerDays)
{
    // Set before the role is handed over, because UpdateView needs it for the time left.
    _days = newcomerDays;
    SetRole(place, bean);
}

std::string PanelCadetRankingItem::DaysLeft(const RoleRankListBean& role, int32_t days)
{
    // Whole days only: with 7 days and a role created two and a half days ago, 2 have passed and 5
    // are shown. The result stops at 0.
    const int64_t passed = (ServerClock::Now() - role.createTime) / UtilityTools::MILLIS_IN_DAY;
    return std::to_string(std::max<int64_t>(days - passed, 0)) + TimeUnit('D');
}

void PanelCadetRankingItem::UpdateView()
{
    RoleRankingItem::UpdateView();
    GPersonalScore->SetText(std::to_string(RankBean().battlescore));
    GTimeText->SetText(IsRunning(RankBean()) ? DaysLeft(RankBean(), _days) : "--");
}
