/*
 * Opens the ranking windows against a test server and checks the rows, the texts and the requests
 * they lead to. The first fixture logs in as Ann and prepares the replies for the main window. The
 * tournament fixture builds on it with reply pages whose ranks run on from one page to the next.
 * Tables and prepared answers come before the window opens, and a reply sent by hand is followed
 * by Settle before the rows are looked at.
 */
#include "client/core/Session.h"
#include "client/profile/rankings/DiplomaLevels.h"
#include "client/profile/rankings/PanelCadetRankingItem.h"
#include "client/profile/rankings/PanelCadetRankingMain.h"
#include "client/profile/rankings/PanelCadetReceiveReward.h"
#include "client/profile/rankings/PanelCadetRewardDialog.h"
#include "client/profile/rankings/PanelLeagueRankingMain.h"
#include "client/profile/rankings/PanelPersonalRankingMain.h"
#include "client/profile/rankings/PanelRankingMain.h"
#include "client/profile/rankings/PanelTournamentRankMain.h"
#include "client/profile/role/PanelCharacterInfo.h"
#include "client/ui/boxes/PanelCommonMenuDialog.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/battlefield_reward.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/LoggedIn.h"

#include <gmock/gmock.h>

using testing::HasSubstr;

// Who is the best, and what that brings.
class RankingsTest : public LoggedIn {
protected:
    static constexpr int64_t Day = 24 * 3600 * 1000;

    RankingsTest() : LoggedIn({._roleName = "Ann"}) { server.AnswerFrom("PanelRankingMain"); }

    static void ScrollToEnd(const Ref<ui::List>& list) { list->GetScroll()->ScrollToBottom(); }
};

TEST_F(RankingsTest, TenThousandPlayersAreScrolledToTheLast)
{
    const auto window = Open<PanelRankingMain>();
    const auto page = PageOf<PanelPersonalRankingMain>(window);
    EXPECT_THAT(Texts(page->GItemList)[0], HasSubstr("Cornelius Waals"));
    EXPECT_THAT(Text(page->GMyInfoCom), HasSubstr("10000"));
    Picture("ranking_players.png");
    ScrollToEnd(page->GItemList);
    Settle();
    // All 10000 places are in the list, but it holds fewer than 15 row objects: they are reused
    // while it scrolls. A row object therefore does not stand for one player for long.
    EXPECT_LT(page->GItemList->CountChildren(), 15);
    EXPECT_THAT(Texts(page->GItemList).back(), HasSubstr("10000"));

    // Where he stands when the menu is there, whoever the row is by then.
    ClickItem(page->GItemList, page->GItemList->CountChildren() - 2);
    const auto menu = Opened<PanelCommonMenuDialog>();
    ASSERT_TRUE(menu);
    EXPECT_EQ(menu->GItemList->CountChildren(), 5) << "nobody to invite to";
    // Scrolling to the top gives the clicked row to somebody else while the menu is open. The menu
    // must still ask for 3004 + 9995 = 12999, the player who was second from the end at the click.
    page->GItemList->ScrollTo(0);
    Click(menu->GItemList->GetChild(0));
    EXPECT_EQ(server.Last<LobbyRoleInfoReq>()->targetRoleId, 3004 + 9995);
    UIManager::Instance()->RemovePopupPanel<PanelCharacterInfo>();
    // Oneself has no menu.
    Click(page->GMyInfoCom);
    EXPECT_FALSE(IsOpen<PanelCommonMenuDialog>());

    Click(window->TabCom->GetChild(1));
    const auto alliances = PageOf<PanelLeagueRankingMain>(window);
    EXPECT_THAT(Texts(alliances->GItemList)[2], HasSubstr("Northern Lights  Eve  12/30"));
    EXPECT_FALSE(IsShown(alliances->GMyInfoCom));
    Picture("ranking_alliances.png");
    // What has changed meanwhile.
    server.Answer<LobbyRoleRanklistReq>(LobbyRoleRanklistRep::Data{});
    // Coming back to the first tab asks anew, so the empty answer set just above replaces the
    // 10000 rows, and the list is hidden.
    Click(window->TabCom->GetChild(0));
    EXPECT_FALSE(IsShown(page->GItemList));
}

TEST_F(RankingsTest, NewcomersClimbToTheNextLevel)
{
    Content::SetRows<TDiplomaRankingList>({{.id = 9, .upper = 1, .lower = 1},
                                           {.id = 8, .upper = 2, .lower = 2},
                                           {.id = 7, .upper = 3, .lower = 10},
                                           {.id = 6, .upper = 11, .lower = 50}});
    // Both lookups are dereferenced, so this helper is only for places that have a level and a
    // next level. Places 1 and 60 would give it a null pointer and are checked without it.
    const auto progress = [](int32_t place) {
        return DiplomaLevels::Progress(place, *DiplomaLevels::GetDiplomaRankData(place),
                                       *DiplomaLevels::GetNextDiplomaRankData(place));
    };
    // Place 30 lies in the level from 11 to 50. Of the 40 places from 50 up to 10 it has climbed
    // 20, which is 50 percent.
    EXPECT_EQ(progress(30), 50);
    // The last place of a level is where the climb starts.
    EXPECT_EQ(progress(50), 0);
    EXPECT_EQ(progress(2), 0) << "a level of one place";
    // Place 1 is in the highest level, so there is no next one; place 60 is behind the last bound
    // of 50 and has no level at all.
    EXPECT_EQ(DiplomaLevels::GetNextDiplomaRankData(1), nullptr);
    EXPECT_EQ(DiplomaLevels::GetDiplomaRankData(60), nullptr);
}

TEST_F(RankingsTest, ANewcomersRewardIsClaimedOnce)
{
    // The other times are counted from here in milliseconds. Ann was created eight days earlier
    // and dyas is 7, so her time as a newcomer ended one day before now, which gives the
    // 12/31/2025 expected below.
    const int64_t now = 1767254400000;
    RoleRankListBean own{
        .roleId = Me, ._roleName = "Ann", .rank = 30, .level = 2, .falg = 1, .createTime = now - 8 * Day};
    own._gangName = "--";
    LobbyRoleRanklistRep::Data list{.selfRankPosition = 30, .selfRankInfo = own, .dyas = 7};
    list.roleRankListMap[30] = Share(own);
    // Bo is 2 days and 23 hours old. Of his 7 days 4 days and 1 hour are left, shown rounded up as
    // 5D. He is entered after place 30 and still gets the first row, because rows go by place.
    list.roleRankListMap[2] =
        Share(RoleRankListBean{.roleId = 8, ._roleName = "Bo", .level = 3, .createTime = now - 3 * Day + 3600000});
    server.Answer<LobbyNoobRoleRanklistReq>(list);
    server.Answer<LobbyNoobRankRewardReq>(LobbyNoobRankRewardRep::Data{.state = 1});
    const auto window = Open<PanelRankingMain>(int32_t{PanelRankingMain::e_cadetTab});
    const auto page = PageOf<PanelCadetRankingMain>(window);
    EXPECT_THAT(Texts(page->GItemList)[0], HasSubstr("Bo"));
    EXPECT_THAT(Texts(page->GItemList)[0], HasSubstr("5D"));
    EXPECT_EQ(Text(page->GDaysText), "12/31/2025");
    Picture("ranking_newcomers.png");
    Click(page, "OnNextLevelRewardClick");
    EXPECT_EQ(Opened<PanelCadetRewardDialog>()->GRewardList->CountChildren(), 4);
    Picture("ranking_levels.png");
    Click(Opened<PanelCadetRewardDialog>(), "OnCloseClick");

    // From here on a request for the list stays unanswered. Otherwise the answer prepared above,
    // still with falg 1, could arrive in place of the one sent by hand below.
    server.Ignore<LobbyNoobRoleRanklistReq>();
    Click(page, "OnGetRewardClick");
    EXPECT_THAT(Text(Opened<PanelCadetReceiveReward>()->Panel), HasSubstr("Silver class"));
    Picture("ranking_reward.png");
    Click(Opened<PanelCadetReceiveReward>(), "OnCloseClick");
    // With falg 2 the reward counts as taken: the same button now only gives a notice, and the
    // number of reward requests stays at 1.
    list.selfRankInfo.falg = 2;
    server.Send(list);
    Settle();
    Click(page, "OnGetRewardClick");
    EXPECT_EQ(TakeNotice(), "You get this reward once, when your time as a newcomer is over.");
    EXPECT_EQ(server.Count<LobbyNoobRankRewardReq>(), 1);
}

// --- The tournament

class TournamentTest : public RankingsTest {
protected:
    static constexpr int32_t Pages = 3;

    // Fills one whole page of either reply type, for the running season or a past one. Page 3 ends
    // with rank 150, so a page has 50 rows and page 2 starts at (2 - 1) * 50 + 1 = 51. The name
    // tells which reply a row came from.
    template <class Reply>
    static typename Reply::Data Page(int32_t page, const std::string& name)
    {
        typename Reply::Data reply{.totalPage = Pages};
        for (int32_t i = 1; i <= PanelTournamentRankMain::COUNT_PER_PAGE; i++) {
            const int32_t rank = (page - 1) * PanelTournamentRankMain::COUNT_PER_PAGE + i;
            reply.tournamentGangScoreRankInfoList.push_back(
                Share(TournamentGangScoreRankInfo{.gangId = rank, .rank = rank, ._name = name}));
        }
        return reply;
    }
    // The own alliance fights in cup 5, the cups arrive unsorted, and season 1 had the cups 4 and
    // 5.
    static TournamentGangScoreRankInfoRep::Data Running(int32_t page)
    {
        auto reply = Page<TournamentGangScoreRankInfoRep>(page, "Now");
        reply.myBattleId = 5;
        reply.curBattleIds = {4, 6, 5};
        reply.historyBattleIds[1] = Share(LeagueMatchHistoryBattleIdsBean{.battleIds = {4, 5}});
        return reply;
    }
};

TEST_F(TournamentTest, PagesComeWhileOneScrollsOnceAndInOrder)
{
    // The levels give the cups an order. Sorted by them cup 5 is in the middle, at index 1; in the
    // order of the reply, 4, 6, 5, it would be at index 2.
    Content::SetRows<TBattlefieldCup>({{.battleId = 4, .needGangMatchLevel = 1},
                                       {.battleId = 5, .needGangMatchLevel = 2},
                                       {.battleId = 6, .needGangMatchLevel = 3}});
    // With 0 no cup is asked for by the caller, so the window takes that of the own alliance. The
    // first reply already has its rows, and one request is enough.
    const auto window = Open<PanelTournamentRankMain>(0);
    server.Send(Running(1));
    Settle();
    EXPECT_EQ(Texts(window->GSeasonTabList), (Lines{"Season 2", "Season 1"}));
    EXPECT_EQ(Texts(window->GCupTabList), (Lines{"Gold cup", "Silver cup", "Copper cup"}));
    EXPECT_EQ(window->GCupTabList->GetSelectedIndex(), 1) << "that of the own alliance";
    EXPECT_EQ(server.Count<TournamentGangScoreRankInfoReq>(), 1);
    Picture("tournament.png");

    // However often the finger moves at the end.
    for (int i = 0; i < 5; i++) {
        // Page 2 is on its way during all five rounds, and reaching the end again must not ask for
        // it a second time.
        ScrollToEnd(window->GItemList);
        Settle();
        window->GItemList->GetScroll()->SetPosition({0, 4000});
    }
    EXPECT_EQ(server.Count<TournamentGangScoreRankInfoReq>(), 2);
    EXPECT_EQ(server.Last<TournamentGangScoreRankInfoReq>()->page, 2);
    server.Send(Running(2));
    Settle();
    ScrollToEnd(window->GItemList);
    Settle();
    // Page 3 is asked for only after page 2 has arrived, so rows are appended in the order of
    // their ranks.
    EXPECT_EQ(server.Last<TournamentGangScoreRankInfoReq>()->page, 3);
    server.Send(Running(3));
    Settle();
    ScrollToEnd(window->GItemList);
    Settle();
    EXPECT_THAT(Texts(window->GItemList).back(), HasSubstr("150  "));
    // Page 3 is the last one by totalPage, so the end of the list asks for nothing more: one
    // request on opening, one for page 2, one for page 3.
    EXPECT_EQ(server.Count<TournamentGangScoreRankInfoReq>(), 3);
}

TEST_F(TournamentTest, ALatePageIsNotForAnotherCup)
{
    const auto window = Open<PanelTournamentRankMain>(4);
    server.Send(Running(1)); // the own alliance fights in 5, but the player has tapped 4
    Settle();
    // The first reply was about cup 5, so the window asks once more, now for 4. This request is
    // still open when the season is changed below.
    EXPECT_EQ(server.Last<TournamentGangScoreRankInfoReq>()->battleId, 4);
    Click(window->GSeasonTabList->GetChild(1));
    EXPECT_EQ(server.Last<LobbyLeagueMatchHistoryRankReq>()->seasonId, 1);
    EXPECT_EQ(server.Last<LobbyLeagueMatchHistoryRankReq>()->battleId, 5);
    // This belongs to the running season, but the window is already waiting for season 1, so no
    // row may appear.
    server.Send(Running(1));
    Settle();
    EXPECT_EQ(Texts(window->GItemList), Lines());
    server.Send(Page<LobbyLeagueMatchHistoryRankRep>(1, "Then"));
    Settle();
    EXPECT_THAT(Texts(window->GItemList)[0], HasSubstr("Then"));
    AskAgain(NetChannelType::Lobby); // the player comes back from the shop
    server.Send(Running(1));
    Settle();
    // A fresh reply about the running season must neither move the player out of season 1 nor
    // replace its rows.
    EXPECT_EQ(window->GSeasonTabList->GetSelectedIndex(), 1);
    EXPECT_THAT(Texts(window->GItemList)[0], HasSubstr("Then"));
}

TEST_F(TournamentTest, ASeasonWithoutCupsShowsNothingOfAnother)
{
    const auto window = Open<PanelTournamentRankMain>(0);
    auto first = Running(1);
    // Season 1 still gets its tab, but without a cup there is no battleId to ask about: the click
    // empties the list and sends no history request.
    first.historyBattleIds[1] = Share(LeagueMatchHistoryBattleIdsBean{});
    server.Send(first);
    Settle();
    ScrollToEnd(window->GItemList);
    Settle();
    // The rest of the test means something only if page 2 is really on its way when the tab is
    // changed.
    ASSERT_EQ(server.Last<TournamentGangScoreRankInfoReq>()->page, 2);
    Click(window->GSeasonTabList->GetChild(1));
    EXPECT_EQ(Texts(window->GItemList), Lines());
    server.Send(Running(2)); // late
    Settle();
    EXPECT_EQ(Texts(window->GItemList), Lines());
    EXPECT_EQ(server.Count<LobbyLeagueMatchHistoryRankReq>(), 0);
}
