/*
 * Checks the windows of the competition's seasons and of the ladder: which season they show, what
 * they ask the server and which replies they may use. The first fixture fills Session directly and
 * sets up three seasons in a row, the last of them running; the fixture for the news has none of
 * this and goes through the lobby. Answers are prepared before a window opens, or sent by hand
 * where the order of arrival matters. The remaining times expected here are counted from 08:00,
 * and Pass moves the clock on by seconds.
 */
#include "client/core/ConfigSets.h"
#include "client/events/DeadlineMissionManager.h"
#include "client/profile/ladder/PanelHistoryTiantiRankMain.h"
#include "client/profile/ladder/PanelHistoryToptenMain.h"
#include "client/profile/ladder/PanelMoreRewardsDialog.h"
#include "client/profile/ladder/PanelTiantiMain.h"
#include "client/profile/ladder/PanelTiantiRankMain.h"
#include "client/profile/ladder/RankRewardItem.h"
#include "client/profile/rankings/PanelCadetChangeDialog.h"
#include "client/profile/seasons/PanelSeason.h"
#include "client/profile/seasons/PanelSeasonGangRank.h"
#include "client/profile/seasons/PanelSeasonHistory.h"
#include "client/profile/seasons/PanelSeasonInfo.h"
#include "client/profile/seasons/PanelSeasonInfoDetailMain.h"
#include "client/profile/seasons/PanelSeasonRoleRank.h"
#include "client/profile/seasons/PanelSeasonendPop.h"
#include "client/session/player/RemindType.h"
#include "client/ui/goods/PanelGoodsResultShowDialog.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/ranking.h"
#include "config/tables/season.h"
#include "tests/fixtures/InLobby.h"

using testing::ElementsAre;
using testing::HasSubstr;

// The competition's seasons and the ladder's. It is the morning of 1 January 2026.
class SeasonsTest : public InLobby {
protected:
    // Puts the player and the session in place without going through the lobby. The poll in the
    // test of the tasks tab carries the same session id, "S".
    SeasonsTest()
    {
        Session::EnterBattleData = Share(EnterBattleFromLobbyReq::Data{.roleId = Role});
        Session::RoleData = Share(role);
        Session::SessionId = "S";
        // The name is a text key, not the text itself: season 1 gets "##COMPETITION_1" and is
        // shown as "Season of the Rivers".
        const auto season = [](int32_t id, const char* start, const char* end, const char* saved) {
            return CompetitionSeason{.id = id,
                                     ._name = "##COMPETITION_" + std::to_string(id),
                                     ._bg = "isles",
                                     ._startTime = start,
                                     ._endTime = end,
                                     ._saveTime = saved};
        };
        // Each season begins on the day the one before it ends, so a date belongs to one season at
        // most, and today belongs to season 3. The save time is two weeks after the end.
        Content::SetRows<TCompetitionSeason>({season(1, "2025/1/1", "2025/6/1", "2025/6/15"),
                                              season(2, "2025/6/1", "2025/12/1", "2025/12/15"),
                                              season(3, "2025/12/1", "2026/5/1", "2026/5/15")});
    }
};

TEST_F(SeasonsTest, ASeasonIsWhatItsRankingIsAbout)
{
    server.AnswerFrom("PanelSeason");
    const auto window = Open<PanelSeason>();
    Picture("season_info.png");
    Click(PageOf<PanelSeasonInfo>(window)->GItemList->GetChild(2));
    const auto detail = Opened<PanelSeasonInfoDetailMain>();
    EXPECT_THAT(Text(detail->GDescText), HasSubstr("What all members"));
    Picture("season_intro.png");
    Click(detail, "OnCloseClick");

    window->JumpTab(PanelSeason::RoleRank);
    Settle();
    const auto players = PageOf<PanelSeasonRoleRank>(window);
    // The newest season comes first, so tab 0 is season 3 and tab 2 is season 1.
    EXPECT_EQ(Texts(players->TabList),
              (Lines{"Season of the Isles", "Season of the Mountains", "Season of the Rivers"}));
    EXPECT_THAT(Texts(players->ItemList)[0], HasSubstr("Legend"));
    Picture("season_players.png");

    window->JumpTab(PanelSeason::GangRank);
    Settle();
    Picture("season_alliances.png");
    EXPECT_THAT(Texts(PageOf<PanelSeasonGangRank>(window)->ItemList)[0], HasSubstr("Northern Lights"));
}

TEST_F(SeasonsTest, TheTabOfTasksShowsWhatTheLobbyTold)
{
    // The result is not used. The call makes sure that the manager exists before the poll arrives.
    DeadlineMissionManager::Instance();
    LobbySynPoolRep::Data poll{._sessionId = "S", .payItemId = -1};
    poll.remindMap[static_cast<int32_t>(RemindType::LobbyAticveCanGetSeason)] = true;
    server.Send(poll);
    Settle();
    // The window is opened only after the poll, so the flag has to be kept until then. Index 1 of
    // "red" is the state with the mark shown.
    EXPECT_EQ(Open<PanelSeason>()->MissionTab->GetController("red")->GetSelectedIndex(), 1);
}

TEST_F(SeasonsTest, BeforeTheFirstSeasonNothingIsRanked)
{
    // Takes away the three seasons of the fixture. This has to come before the window is opened,
    // since the page picks its season from the table.
    Content::SetRows<TCompetitionSeason>({});
    const auto window = Open<PanelSeason>(int32_t{PanelSeason::RoleRank});
    EXPECT_EQ(Text(PageOf<PanelSeasonRoleRank>(window)->SeasonName), "");
    // Without a season there is no seasonNum to ask for, so nothing is sent.
    EXPECT_EQ(server.Count<LobbyCompetitionRoleRanklistReq>(), 0);
    window->JumpTab(PanelSeason::Info);
    Settle();
    Picture("season_none.png");
}

TEST_F(SeasonsTest, ALateRankingIsNotForAnotherSeason)
{
    const auto window = Open<PanelSeason>(int32_t{PanelSeason::RoleRank});
    const auto players = PageOf<PanelSeasonRoleRank>(window);
    // Sends a ranking of one row. Nothing set in it says which season it is about, so the window
    // has to match replies to its requests by their order.
    const auto answer = [this](const std::string& name) {
        LobbyRoleRanklistRep::Data reply;
        reply.roleRankListMap[1] = Share(RoleRankListBean{.roleId = 1, ._roleName = name});
        server.Send(reply);
        Settle();
    };
    answer("Now");
    // From 08:00 on 1 January to the start of 1 May it is 120 days less 8 hours, which makes 119
    // days and 16 hours.
    EXPECT_EQ(Text(players->SeasonTime), "119D16H");
    Click(players->TabList->GetChild(1));
    Click(players->TabList->GetChild(2));
    // Two requests are open now, for season 2 and then for season 1, and only the second is still
    // wanted.
    EXPECT_EQ(server.Last<LobbyCompetitionRoleRanklistReq>()->seasonNum, 1);
    // The first reply goes with the first request, that for season 2. The player has left that
    // season, so the old row stays until the next reply.
    answer("Of the second season");
    EXPECT_THAT(Texts(players->ItemList)[0], HasSubstr("Now"));
    answer("Of the first season");
    EXPECT_THAT(Texts(players->ItemList)[0], HasSubstr("Of the first season"));
    EXPECT_EQ(Text(players->SeasonName), "Season of the Rivers");
    EXPECT_EQ(Text(players->SeasonTime), "--") << "it is over";
}

TEST_F(SeasonsTest, AnotherSeasonBeginsWithItsFirst)
{
    LobbyRoleRanklistRep::Data reply;
    // Fifty places give the list something to scroll.
    for (int32_t place = 1; place <= 50; place++)
        reply.roleRankListMap[place] = Share(RoleRankListBean{.roleId = place});
    server.Answer<LobbyCompetitionRoleRanklistReq>(reply);
    const auto players = PageOf<PanelSeasonRoleRank>(Open<PanelSeason>(int32_t{PanelSeason::RoleRank}));
    // The click is handed over as a function, so that the helper decides when the season changes.
    // The new season must not start at the place to which the former one was scrolled.
    ExpectFromTop(players->ItemList, [&] { ClickItem(players->TabList, 1); });
}

TEST_F(SeasonsTest, PastSeasonsOfAnotherRole)
{
    server.AnswerFrom("PanelSeason");
    const auto window = Open<PanelSeasonHistory>(int64_t{3001});
    // The request names the role the window was opened with, not the player's own.
    EXPECT_EQ(server.Last<LobbyCompetitionRoleRanklistHistoryReq>()->roleId, 3001);
    EXPECT_THAT(Texts(window->SeasonList),
                ElementsAre(HasSubstr("Season of the Rivers  Guard"), HasSubstr("Season of the Mountains  Champion")));
    Picture("season_history.png");
}

TEST_F(SeasonsTest, WhatIsRefusedIsNotToldAsEmpty)
{
    // A refusal does not come as the reply type of the request, but as a LobbyRequestRes that
    // names the request in reqType and has a ret other than 0. The unnamed argument serves only to
    // give the lambda its type, as in refuse(SomeReq()).
    const auto refuse = [this]<class Request>(Request) {
        server.Answer<Request>(LobbyRequestRes::Data{.reqType = Request::PROTOCOL_TYPE, .ret = 1});
    };
    refuse(LobbyCompetitionRoleRanklistHistoryReq());
    refuse(LobbySeasonAchievementKingReq());
    refuse(LobbyRoleScoreIncreaseRanklistReq());
    UIManager::Instance()->AddPopupPanel<PanelSeasonHistory>()->SetData(3001);
    Settle();
    // A refused history leaves this window nothing to show, and it closes by itself.
    EXPECT_FALSE(IsOpen<PanelSeasonHistory>());
    const auto window = Open<PanelTiantiMain>(int32_t{PanelTiantiMain::e_MMRRank});
    // A refusal says nothing about how many are ranked, so the texts for an empty ranking would
    // tell the player something untrue.
    EXPECT_THAT(Text(window->Panel), testing::Not(testing::AnyOf(HasSubstr("Nobody"), HasSubstr("There is no"))));
    // SetData on the open window changes its tab; the request behind this one is refused as well.
    window->SetData(PanelTiantiMain::e_MMRTopTab);
    Settle();
    EXPECT_THAT(Text(window->Panel), testing::Not(HasSubstr("No season played")));
}

// Built on InLobby and not on SeasonsTest, so neither the filled Session nor the three seasons are
// there.
class RankingNewsTest : public InLobby {};

TEST_F(RankingNewsTest, TheEndOfASeasonIsToldOnce)
{
    const CompetitionSeason past{
        .id = 3, ._name = "Season of Ice", ._startTime = "2025-10-01 0:00:00", ._endTime = "2025-12-30 0:00:00"};
    Content::SetRows<TCompetitionSeason>({past});
    // From place 12 to place 8 is a gain of 4 places, and a rate of 0.455 is 45.5 percent, shown
    // as 46%.
    server.Answer<LobbyNoobRankChangeReq>(LobbyNoobRankChangeRep::Data{.oldRank = 12, .newRank = 8, .rate = 0.455f});
    server.AnswerFrom("PanelSeason");
    // Only the player's own place is given, before the lobby opens; the alliance has none and
    // appears as "--".
    role.seasonRank = 812;
    OpenLobby();
    Pass(6);
    const auto told = Opened<PanelSeasonendPop>();
    ASSERT_TRUE(told);
    EXPECT_THAT(Text(told->Panel), HasSubstr("Season of Ice"));
    EXPECT_EQ(Text(told->GGangRankText), "--");
    Picture("season_end.png");
    Click(told, "OnCloseClick");
    // 0 means that no season is left to tell about, so the window does not come a second time.
    EXPECT_EQ(PanelSeasonendPop::FindSeason(), 0);
    // The change of place is looked for only after the first window has been closed; the two are
    // told one after the other.
    Pass(3);
    const auto change = Opened<PanelCadetChangeDialog>();
    ASSERT_TRUE(change);
    EXPECT_THAT(Text(change->Panel), HasSubstr("4 places"));
    EXPECT_THAT(Text(change->GOverText), HasSubstr("46%"));
    Picture("ranking_change.png");
}

// --- The ladder

TEST_F(SeasonsTest, TheLadderGoesOnToItsRewardsByItself)
{
    // This one id ties the activity to its reward rows and to the reply about the claimed reward.
    constexpr int32_t Ladder = RankActiveStateItem::SeaSonRank;
    // The clock starts at 08:00:00, so the counting ends after one minute and the activity closes
    // a day after the start.
    const std::string soon = "2026-01-01 08:01:00", later = "2026-01-02 08:00:00";
    Content::SetRows<TRankActivity>(
        {{.id = 1, .rankId = Ladder, ._openTime = "2025-01-01 0:00:00", ._endCountTime = soon, ._closeTime = later}});
    // A rank is written in three ways: "#5" is place 5 alone, "6,20" a range with both ends, and
    // "21" every place from there on. The goods "2001,2|2001,3" name the same item twice and are
    // shown as one with 2 + 3 = 5.
    Content::SetRows<TRankReward>({{.id = Ladder, ._rank = "#5", ._goods = "2001,2|2001,3"},
                                   {.id = Ladder, ._rank = "6,20", ._goods = "2002,1"},
                                   {.id = Ladder, ._rank = "21", ._goods = "2004,1"}});
    LobbyRoleScoreIncreaseRanklistRep::Data list{.state = 1, .selfRankPosition = 5, .selfRankInfo = {.score = 77}};
    // The places are entered out of order on purpose; the rows must come out as 1, 2, 3.
    for (const int32_t place : {3, 1, 2})
        list.roleRankListMap[place] = Share(
            RoleScoreIncreaseRankListBean{.roleId = place, ._roleName = "No. " + std::to_string(place), .level = 1});
    server.Answer<LobbyRoleScoreIncreaseRanklistReq>(list);
    const auto window = Open<PanelTiantiMain>(int32_t{PanelTiantiMain::e_MMRRank});
    const auto page = PageOf<PanelTiantiRankMain>(window);
    EXPECT_THAT(Texts(page->GItemList), ElementsAre(HasSubstr("No. 1"), HasSubstr("No. 2"), HasSubstr("No. 3")));
    EXPECT_EQ(Text(page->GTimeText), "1M0S left");
    EXPECT_THAT(Text(page->Panel), testing::Not(HasSubstr("Claim the reward"))) << "a better place can still be won";
    EXPECT_THAT(Texts(page->GRewardItemList), ElementsAre(HasSubstr("5")));
    Picture("ladder.png");
    // It is 08:01:01 now. The counting is over, and the same text goes on with the time until the
    // closing, 23:58:59, of which hours and minutes are shown.
    Pass(61);
    EXPECT_EQ(Text(page->GTimeText), "23H58M left");
    constexpr int32_t Taken = 2, Unheard = 7;
    // The unknown state has to come first. The check at the start of the second round then proves
    // that 7 showed no goods, and the check after the loop proves that 2 did.
    for (const int32_t state : {Unheard, Taken}) {
        EXPECT_FALSE(IsOpen<PanelGoodsResultShowDialog>());
        server.Answer<LobbyRoleActivityRankRewardReq>(
            LobbyRoleActivityRankRewardRep::Data{.rankType = Ladder, .state = state});
        Click(page, "OnReceiveRewardClick");
    }
    EXPECT_TRUE(IsOpen<PanelGoodsResultShowDialog>());
    UIManager::Instance()->RemovePopupPanel<PanelGoodsResultShowDialog>();
    Click(page, "OnMoreRewardsClick");
    EXPECT_THAT(Texts(Opened<PanelMoreRewardsDialog>()->GItemList),
                ElementsAre(HasSubstr("Place 5"), HasSubstr("Place 6-20"), HasSubstr("From place 21 on")));
    Picture("ladder_rewards.png");
    const auto tiers = RankRewardItem::Load(Ladder);
    // A place of -1 gets the open last tier. Find returns a pointer into the tiers it is given, so
    // they must outlive the result.
    EXPECT_EQ(RankRewardItem::Find(tiers, -1), &tiers[2]);
    // Place 4 is better than the first tier, which is for place 5 alone, so there is no reward for
    // it.
    EXPECT_EQ(RankRewardItem::Find(tiers, 4), nullptr);
}

TEST_F(SeasonsTest, PastSeasonsOfTheLadder)
{
    server.AnswerFrom("PanelTiantiMain");
    const auto window = Open<PanelTiantiMain>(int32_t{PanelTiantiMain::e_hallOfFameTab});
    EXPECT_THAT(Texts(PageOf<PanelHistoryTiantiRankMain>(window)->GItemList),
                ElementsAre(HasSubstr("Eve"), HasSubstr("Cornelius"), HasSubstr("free")));
    Picture("ladder_fame.png");
    window->SetData(PanelTiantiMain::e_MMRTopTab);
    Settle();
    const auto page = PageOf<PanelHistoryToptenMain>(window);
    EXPECT_EQ(Texts(page->GTabList), (Lines{"Season 2", "Season 1"}));
    EXPECT_EQ(page->GItemList->CountChildren(), 10);
    Picture("ladder_topten.png");
    ClickItem(page->GTabList, 1);
    AskAgain(NetChannelType::Lobby); // the player comes back from the shop
    Settle();
    // The repeated request must not take the player back to the newest season.
    EXPECT_EQ(page->GTabList->GetSelectedIndex(), 1);
}
