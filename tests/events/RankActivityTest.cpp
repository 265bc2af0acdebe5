/*
 * Checks the page of a ranking race: its long list, the claim of the prize and the change between
 * two races that share the page. Ranking makes the reply, and each test decides whether a request
 * for it is answered and whether the prize counts as taken.
 */
#include "client/core/ConfigSets.h"
#include "client/events/ranking/PanelRankActive.h"
#include "client/events/ranking/PanelRankActiveItem.h"
#include "client/ui/goods/PanelGoodsResultShowDialog.h"
#include "tests/events/EventsTest.h"

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

static ActivityRoleRanklistRep::Data Ranking(bool isGetReward)
{
    // The player's own line says "Ann", while his entry in the list is "No. 5". A test that finds
    // "Ann" has therefore seen the own line and not the list.
    ActivityRoleRanklistRep::Data ranking{.selfRankPosition = 5,
                                          .selfRankInfo = {.roleId = 7, ._roleName = "Ann", .battlescore = 1234567},
                                          .isGetReward = isGetReward};
    // Place 6, for example, gets role 106 and a score of 1999994, so scores fall as places rise.
    // Place 5 is the player's role, 7.
    for (int32_t place = 300; place >= 1; place--)
        ranking.roleRankListMap[place] = Share(RoleRankListBean{.roleId = place == 5 ? 7 : 100 + place,
                                                                ._roleName = "No. " + std::to_string(place),
                                                                ._gangName = "--",
                                                                .rank = place,
                                                                .battlescore = 2000000 - place});
    return ranking;
}

TEST_F(EventsTest, TheEndOfARaceBringsItsPrizesOnce)
{
    Answer({Activity(1118, {})});
    server.Answer<ActivityRanklistReq>(Ranking(false));
    server.Answer<GetActivityRankRewardtReq>(GetActivityRankRewardtRep::Data{});
    Open<PanelEvents>();
    const auto page = PageOf<PanelRankActive>();
    const auto state = [&] { return page->Panel->GetController("claimBTN_state")->GetSelectedPage(); };
    Picture("events_race.png");
    EXPECT_THAT(Text(page->ItemList->GetChild(0)), HasSubstr("No. 1"));
    // The list makes items for the visible part, so 300 places must not become 300 children.
    EXPECT_LT(page->ItemList->CountChildren(), 30) << "only what can be seen";
    EXPECT_EQ(state(), "ready");
    // Replaced before the click, so that a ranking asked for after the claim already says that the
    // prize is taken.
    server.Answer<ActivityRanklistReq>(Ranking(true));
    Click(page, "OnGetRewardClick");
    EXPECT_EQ(server.Last<GetActivityRankRewardtReq>()->selfRankPosition, 5);
    Pass(1); // they appear one by one
    EXPECT_THAT(Text(Opened<PanelGoodsResultShowDialog>()->Panel), HasSubstr("100"));
    EXPECT_EQ(state(), "done");
}

TEST_F(EventsTest, ARaceDoesNotShowThePlacesOfAnother)
{
    // A copy by value, as SetRows puts a new table in place of the one it comes from. Only the id
    // differs, so both races use the same page.
    ActivityInfo other = *Config<TActivityInfo>().Get(1118);
    other.id = 9;
    Content::SetRows<TActivityInfo>({*Config<TActivityInfo>().Get(1118), other});
    Answer({Activity(1118, {}), Activity(9, {})});
    server.Answer<ActivityRanklistReq>(Ranking(false));
    Open<PanelEvents>();
    const auto page = PageOf<PanelRankActive>();
    EXPECT_THAT(Text(page->Panel), HasSubstr("Ann"));
    // Scrolled down first, or the position of 0 at the end would hold without any reset.
    page->ItemList->GetScroll()->ScrollToBottom();
    // The request for the second race stays unanswered, which holds the page in the moment when
    // old places could still be seen.
    server.Ignore<ActivityRanklistReq>();
    ClickItem(PanelEvents::Instance()->Tab2List, 1);
    EXPECT_THAT(Text(page->Panel), AllOf(Not(HasSubstr("Ann")), Not(HasSubstr("No. 1"))));
    EXPECT_EQ(page->ItemList->GetScroll()->GetPosition().y, 0);
}
