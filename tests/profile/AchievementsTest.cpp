/*
 * Shows a player's past seasons on a page whose list comes in a message that the server sends
 * later. The tables are filled first, then the page is made, then the message goes out. After that
 * the rows, the reminder and a picture are checked.
 */
#include "client/core/Session.h"
#include "client/profile/results/PanelTiantiAchievementMain.h"
#include "client/session/player/RemindType.h"
#include "client/session/player/Reminders.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Waiting.h"
#include "config/tables/ranking.h"
#include "config/tables/role.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/LoggedIn.h"

TEST_F(LoggedIn, PastSeasonsComeLatestFirst)
{
    Content::SetRows<TRankActivity>({{.id = 1, .season = 3}, {.id = 2, .season = 5}, {.id = 3, .season = 4}});
    Content::SetRows<TLobbyAchievementMetal>({{.id = 8, ._icon = "res_laddercoin"}});
    Content::SetRows<TLobbyAchievementSteps>({{.id = 6, .step = 1, ._description = "Among the best hundred"}});
    Content::SetRows<TLobbyAchievement>({{.id = 6, ._name = "Gold league", .awardMetalId = 8, ._taps = "Season"}});
    LobbySeasonAchievementRep::Data seasons;
    // Activities 1, 2 and 3 belong to seasons 3, 5 and 4, so the rows must come as 2, 3, 1.
    // Neither the ids nor the scores alone would give that order.
    for (const auto& [activity, rank, score] :
         {std::tuple(1, 40, 900), std::tuple(2, -1, 300), std::tuple(3, 12, 1500)})
        seasons.seasonAchievements[activity] =
            Share(SeasonAchievement{.achievementId = 6, .rank = rank, .seasonScore = score});
    server.Ignore<LobbySeasonAchievementReq>();
    Reminders::Set(RemindType::TiantiAchievement, true);

    const auto page = SkeinTools::CreateGComponentWithScript<PanelTiantiAchievementMain>();
    page->Panel->SetSize({1400, 700});
    Settle();
    EXPECT_FALSE(Waiting::IsAny()) << "the player goes on meanwhile";
    server.Send(seasons);
    Settle();
    const std::string about = "Gold league  Season  Among the best hundred  Rank  ";
    // The rank of -1 is shown as "--", not as a number.
    EXPECT_EQ(Texts(page->GItemList),
              (Lines{about + "--  Score  300", about + "12  Score  1500", about + "40  Score  900"}));
    // It was set before the page was made, so the page's visit has taken it away.
    EXPECT_FALSE(Reminders::Has(RemindType::TiantiAchievement));
    Picture("seasons.png");
}
