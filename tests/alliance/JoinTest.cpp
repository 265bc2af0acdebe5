/*
 * Follows a player without an alliance through the lobby: being told that there is none, looking
 * for alliances, founding one and applying to one. The fixture keeps standing replies in the test
 * server, and a test replaces one before the click that causes the request. The windows are then
 * judged by their texts, by whether they are open and by the role data they leave behind. Several
 * tests leave a request unanswered and let time pass, to see how a window gets on without its
 * data.
 */
#include "client/alliance/join/PanelChangeBadgeDialog.h"
#include "client/alliance/join/PanelCreateGangPage.h"
#include "client/alliance/join/PanelJoinGangDialog.h"
#include "client/alliance/join/PanelJoinGangMain.h"
#include "client/alliance/join/PanelJoinGangPage.h"
#include "client/alliance/lobby/PanelGangInfo.h"
#include "client/alliance/lobby/PanelLobbyGangMember.h"
#include "client/alliance/lobby/PanelLobbyManageGang.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/waiting/Ask.h"
#include "tests/fixtures/InLobby.h"

#include <fmt/format.h>

using testing::HasSubstr;

// A player who is in no alliance yet.
class JoinTest : public InLobby {
protected:
    JoinTest()
    {
        // It starts at 0 so that the tests can see it become 1 when the player founds or joins an
        // alliance.
        role.firstJoinGang = 0;
        lobby = OpenLobby();
        server.Answer<LobbySynRoleInfoReq>(Told());
    }

    // A gang of 0 means none. The 20000 money covers the founding price of 5000 that Find hands
    // out.
    static LobbySynRoleInfoRep::Data Told(int64_t gang = 0) { return {.gangId = gang, .money = 20000, .level = 6}; }
    // The default 5 of 20 members leaves room, and the level limit of 3 is below the player's 6.
    // Tests that need a full alliance or a pending application pass these values themselves.
    static Shared<LobbyGangRank> Gang(int64_t id, const std::string& name, int32_t rank, int32_t members = 5,
                                      int32_t applyState = 0)
    {
        return Share(LobbyGangRank{.gangId = id,
                                   .rankId = rank,
                                   ._gangName = name,
                                   ._leaderName = "Dirk",
                                   .gangersNum = members,
                                   .gangersMax = 20,
                                   .applyState = applyState,
                                   .applyStrategy = 2,
                                   .applyLimitLevel = 3,
                                   .gangLevel = 4,
                                   .gangFlagBean = {._gangIcon = "gang_Badge_1003", .scoreLevel = 3, .flagLevel = 1},
                                   .score = 1234567});
    }
    // The reply is laid down before the window opens, because the window asks for its list then.
    // It stays in place for later searches and refreshes until a test replaces it.
    Ref<PanelJoinGangMain> Find(std::vector<Shared<LobbyGangRank>> gangs,
                                PanelJoinGangMain::EEnterType tab = PanelJoinGangMain::EEnterType::e_join)
    {
        server.Answer<LobbyGangRankReq>(LobbyGangRankRep::Data{.gangRanks = std::move(gangs), .createNeedMoney = 5000});
        return Open<PanelJoinGangMain>(tab);
    }

    Ref<PanelGameLobby> lobby;
};

TEST_F(JoinTest, TheDialogWaitsUntilTheLobbyHasSaidWhetherThereIsAnAlliance)
{
    // Without a reply the dialog exists but stays hidden, so it can't claim that there is no
    // alliance before this is known.
    server.Ignore<LobbySynRoleInfoReq>();
    Click(lobby, "JoinGang");
    const auto dialog = Opened<PanelJoinGangDialog>();
    EXPECT_FALSE(dialog->Panel->IsVisible());
    server.Send(Told());
    Settle();
    EXPECT_TRUE(dialog->Panel->IsVisible());
    Picture("gang_none.png");

    // Another one hears that the role was let in meanwhile.
    Click(dialog, "OnCloseClick");
    // The role data the client holds is out of date here. The dialog must give way to the
    // alliance's own window once the reply names 77.
    server.Answer<LobbySynRoleInfoReq>(Told(77));
    server.Answer<LobbySelfGangInfoReq>(LobbySelfGangInfoRep::Data{.id = 77, ._name = "Red Wolves"});
    Click(lobby, "JoinGang");
    EXPECT_FALSE(IsOpen<PanelJoinGangDialog>());
    EXPECT_TRUE(IsOpen<PanelLobbyManageGang>());
}

TEST_F(JoinTest, WhoCannotBeReachedIsStillAsked)
{
    server.Ignore<LobbySynRoleInfoReq>();
    Click(lobby, "JoinGang");
    // By now the request has been given up, and the dialog shows itself instead of staying hidden
    // for good.
    Pass(31);
    EXPECT_TRUE(Opened<PanelJoinGangDialog>()->Panel->IsVisible());
}

TEST_F(JoinTest, AlliancesWithRoomAreRecommended)
{
    // With the 40 below there are 43 alliances. Only the first has all 20 of 20 members, and it is
    // also the one already applied to, so it belongs on the other tab.
    std::vector<Shared<LobbyGangRank>> gangs{Gang(1, "Full", 1, 20, 1), Gang(2, "Unranked", -1),
                                             Gang(3, "The Honourable Company of River Pilots", 2)};
    for (int i = 0; i < 40; i++)
        gangs.push_back(Gang(10 + i, fmt::format("Gang {}", i), 50 - i));
    const auto window = Find(gangs);
    const auto page = PageOf<PanelJoinGangPage>(window);
    const Lines shown = Texts(page->ItemList);
    // 42 alliances have room, but no more than 30 are recommended at a time.
    ASSERT_EQ(shown.size(), 30u);
    for (const std::string& each : shown)
        EXPECT_THAT(each, testing::Not(HasSubstr("Full")));
    Picture("gang_find.png");

    page->TabCon->GetController("Contro_GangType")->SetSelectedPage("applied");
    Settle();
    ASSERT_EQ(page->ApplyList->CountChildren(), 1);
    EXPECT_THAT(Texts(page->ApplyList)[0], HasSubstr("Full"));

    // With few of them all are there, by rank, and those without one last.
    server.Answer<LobbyGangRankReq>(
        LobbyGangRankRep::Data{.gangRanks = {Gang(2, "Unranked", -1), Gang(4, "Second", 2), Gang(5, "First", 1)}});
    // The reply isn't in order of rank, and neither "Second" nor "Unranked" contains "ir". The
    // page has to sort what it gets but must not filter it by the text again.
    Type(page->GangNameInput, "ir");
    Click(page, "OnSearchClick");
    EXPECT_EQ(server.Last<LobbyGangRankReq>()->_name, "ir");
    const Lines found = Texts(page->ItemList);
    ASSERT_EQ(found.size(), 3u);
    EXPECT_THAT(found[0], HasSubstr("First"));
    // A rank of -1 is shown as "--" and goes to the end, although as a number it would come before
    // 1.
    EXPECT_THAT(found[2], HasSubstr("--"));
    server.Answer<LobbyGangRankReq>(LobbyGangRankRep::Data{.gangRanks = gangs});
    Click(page, "OnRefreshClick");
    EXPECT_EQ(page->ItemList->CountChildren(), 30);
}

TEST_F(JoinTest, OtherAlliancesAreReadFromTheFirst)
{
    // The size_t selects the vector constructor that repeats one element, giving twenty rows that
    // share one alliance. That is meant to make the list long enough to scroll.
    const auto page = PageOf<PanelJoinGangPage>(Find({size_t{20}, Gang(1, "Wolves", 1)}));
    ExpectFromTop(page->ItemList, [&] { Click(page, "OnRefreshClick"); });
}

TEST_F(JoinTest, ASearchThatIsNotAnsweredHasDoneNothing)
{
    const auto page = PageOf<PanelJoinGangPage>(Find({Gang(1, "Wolves", 1)}));
    // This takes the place of the reply that Find left standing, so the search gets no answer.
    server.Ignore<LobbyGangRankReq>();
    Type(page->GangNameInput, "Wol");
    Click(page, "OnSearchClick");
    Pass(31);
    EXPECT_THAT(Text(Opened<PanelConsumeDialog>()->Panel), HasSubstr("Please try again"));
    EXPECT_TRUE(IsOpen<PanelJoinGangMain>());
    // The failed search left a filled window open. This one is opened anew and never gets a first
    // list, so it closes itself.
    UIManager::Instance()->RemoveAllPopPanel();
    Open<PanelJoinGangMain>(PanelJoinGangMain::EEnterType::e_join);
    Pass(31);
    EXPECT_FALSE(IsOpen<PanelJoinGangMain>()) << "there is nothing in it";
}

TEST_F(JoinTest, AnAllianceNeedsANameOfItsOwn)
{
    const auto window = Find({}, PanelJoinGangMain::EEnterType::e_create);
    const auto page = PageOf<PanelCreateGangPage>(window);
    Picture("gang_create.png");
    // The price isn't a constant of the page: it is the createNeedMoney of the list reply that
    // Find gave.
    EXPECT_EQ(Text(page->ConsumeText), "5000");

    Click(page, "OnCreateGangClick");
    EXPECT_THAT(Text(Opened<PanelConsumeDialog>()->Panel), HasSubstr("Your alliance needs a name."));
    Agree();
    EXPECT_EQ(server.Count<LobbyCreateGangReq>(), 0);

    // This comes to 1321, the code for a name that is taken.
    server.Answer<LobbyCreateGangReq>(LobbyCreateGangRep::Data{.retCode = 101321 - 100000});
    Type(page->GangName, "Wolves");
    Click(page, "OnCreateGangClick");
    EXPECT_EQ(TakeNotice(), "This name is taken already.");
    // A refusal must leave the role without an alliance, and ids below 1 count as none.
    EXPECT_LT(Session::RoleData->gangId, 1);
}

TEST_F(JoinTest, AFoundedAllianceIsThePlayersOwn)
{
    const auto window = Find({}, PanelJoinGangMain::EEnterType::e_create);
    const auto page = PageOf<PanelCreateGangPage>(window);
    Click(page, "OnChooseFlagClick");
    const auto badges = Opened<PanelChangeBadgeDialog>();
    // Index 4 is the fifth badge, which is sent as gang_Badge_1005 further down.
    ClickItem(badges->ItemList, 4);
    Picture("gang_badges.png");
    Click(badges, "OnSaveClick");
    // The badge has been chosen but not sent yet, so it has to outlast this repeated request.
    AskAgain(); // he has been to the shop for the price
    Settle();

    // All three replies are in place before the click, since founding is followed by requests for
    // the alliance and for the role.
    server.Answer<LobbyCreateGangReq>(LobbyCreateGangRep::Data{.gangId = 77});
    server.Answer<LobbySelfGangInfoReq>(LobbySelfGangInfoRep::Data{.id = 77, ._name = "Wolves"});
    server.Answer<LobbySynRoleInfoReq>(Told(77));
    // The boxes count from 0 and the request from 1, so index 1 is sent as strategy 2 and index 29
    // as level 30.
    page->JoinGangTypeBox->SetSelectedIndex(1);
    page->ConditionBox->SetSelectedIndex(29);
    Type(page->GangName, "Wolves");
    Click(page, "OnCreateGangClick");
    const auto asked = server.Last<LobbyCreateGangReq>();
    EXPECT_EQ(asked->_badgeId, "gang_Badge_1005");
    EXPECT_EQ(asked->strategy, 2);
    EXPECT_EQ(asked->strategyLevel, 30);
    EXPECT_EQ(Session::RoleData->gangId, 77);
    EXPECT_EQ(Session::RoleData->firstJoinGang, 1);
    Agree();
    EXPECT_TRUE(IsOpen<PanelLobbyManageGang>());
    EXPECT_FALSE(IsOpen<PanelJoinGangMain>());
}

TEST_F(JoinTest, AnApplicationTellsWhatCameOfIt)
{
    server.Answer<LobbySelfGangInfoReq>(LobbySelfGangInfoRep::Data{.id = 21, ._name = "Iron Legion"});
    struct Case {
        LobbyApplyJoinGangRep::Data reply;
        bool closes, hasJoined;
        std::string notice;
    };
    // The three outcomes are a refusal by code, an application that waits (joinResult 2) and
    // immediate entry (joinResult 1). Entry has to come last, because firstJoinGang and gangId
    // stay set afterwards and the earlier rows expect them unset.
    for (const Case& each : {Case{{.retCode = 1322}, false, false, "This alliance has no room left."},
                             Case{{.gangId = -1, .joinResult = 2}, true, false, "Your application waits for approval."},
                             Case{{.gangId = 21, .joinResult = 1}, true, true, ""}}) {
        const auto window = Open<PanelGangInfo>(21, true);
        window->TabCom->GetController("tab")->SetSelectedPage("members");
        Settle();
        server.Answer<LobbyApplyJoinGangReq>(each.reply);
        // The role record has to agree with the outcome, or a later request for it would
        // contradict what the application just did.
        server.Answer<LobbySynRoleInfoReq>(Told(each.hasJoined ? 21 : 0));
        Click(PageOf<PanelLobbyGangMember>(window), "OnJoinGangClick");
        EXPECT_EQ(server.Last<LobbyApplyJoinGangReq>()->gangId, 21);
        EXPECT_EQ(TakeNotice(), each.notice);
        EXPECT_EQ(IsOpen<PanelGangInfo>(), !each.closes);
        // This compares a number with a bool, which works because the field is 0 before joining
        // and 1 after.
        EXPECT_EQ(Session::RoleData->firstJoinGang, each.hasJoined);
        EXPECT_EQ(Session::RoleData->gangId == 21, each.hasJoined);
        // The refused application leaves its window open, and it must not be found by the next
        // round.
        UIManager::Instance()->RemoveAllPopPanel();
    }
}
