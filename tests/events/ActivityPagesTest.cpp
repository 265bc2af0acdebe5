/*
 * Drives the event pages as a player would: a test sets the server's answers, opens a window,
 * clicks, and reads both the texts on screen and the requests that went out. The client asks again
 * after a claim or a purchase, so the next answer has to be set before the click or message that
 * causes the question. The dots on buttons and tabs are checked along the way, as they must follow
 * the same state as the pages.
 */
#include "client/core/ConfigSets.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/events/PanelFirstChargeActivity.h"
#include "client/events/Span.h"
#include "client/events/growth/PanelGrowthActivity.h"
#include "client/events/merit/PanelBattleMeritMain.h"
#include "client/events/missions/PanelActiveMessageBox.h"
#include "client/events/missions/PanelDeadlineMission.h"
#include "client/events/missions/PanelDeadlineMissionItem.h"
#include "client/ui/goods/PanelGoodsResultShowDialog.h"
#include "engine/Clock.h"
#include "tests/events/EventsTest.h"

using testing::ElementsAre;
using testing::HasSubstr;

TEST_F(EventsTest, OneTapClaimsAllFinishedTasksAndTheDotGoesOut)
{
    // The second number of each pair is the state: 0 open, 1 finished, 2 claimed. Three of the
    // five tasks can be claimed here.
    Answer({Activity(1101, {{110101, 1}, {110102, 0}, {110103, 1}, {110105, 2}, {110106, 1}})});
    const auto events = Open<PanelEvents>();
    const auto page = PageOf<PanelDeadlineMission>();
    Picture("events_missions.png");
    EXPECT_EQ(page->ItemList->CountChildren(), 4) << "tasks that follow each other take one place";
    EXPECT_THAT(Text(page->ItemList), HasSubstr("Build 15 buildings"));
    EXPECT_EQ(DotOf(ButtonOf(Group::Common)), "on");

    // This is the list after the claim, with each finished task now at 2. It is set before the
    // click, so that a list asked for again no longer lights the dot.
    Answer({Activity(1101, {{110101, 2}, {110102, 0}, {110103, 2}, {110105, 2}, {110106, 2}})});
    server.Answer<LobbyRoleActivityGetRewardReq>(LobbyRoleActivityRewardRep::Data{
        .activityId = 1101, .taskIds = {110101, 110103, 110106}, .state = 2, .progress = 1, .rewardCount = 1});
    // One row is clicked, but the request has to name all three finished tasks and leave out the
    // open and the claimed one.
    Click(page->ItemList->GetChild(0)->Owner().Get<PanelDeadlineMissionItem>(), "OnGetRewardClick");
    EXPECT_THAT(server.Last<LobbyRoleActivityGetRewardReq>()->taskIds, ElementsAre(110101, 110103, 110106));
    EXPECT_TRUE(IsOpen<PanelGoodsResultShowDialog>());
    Pass(1);
    EXPECT_EQ(DotOf(ButtonOf(Group::Common)), "off");
    const auto tab = events->Tab2List->GetChild(0).As<ui::Container>();
    EXPECT_EQ(DotOf(tab), "off");

    // The lobby's poll has points, too.
    for (const bool isOn : {true, false}) {
        LobbySynPoolRep::Data poll{._sessionId = "S", .payItemId = -1};
        if (isOn) poll.activityPointIds = {1101};
        server.Send(poll);
        Settle();
        EXPECT_EQ(DotOf(ButtonOf(Group::Common)), isOn ? "on" : "off");
        EXPECT_EQ(DotOf(tab), isOn ? "on" : "off");
    }
}

TEST_F(EventsTest, AnExchangeAsksHowOften)
{
    auto activity = Activity(1103, {{110301, 1}});
    // A reference into the shared activity, so a later change to it goes out with the next list
    // that is sent.
    TaskData& task = *activity->taskMap.at(110301);
    task.progress = 7, task.rewardNum = 1; // three for two each; four are left
    Answer({activity});
    Open<PanelEvents>();
    const auto row = PageOf<PanelDeadlineMission>()->ItemList->GetChild(0)->Owner().Get<PanelDeadlineMissionItem>();
    EXPECT_THAT(Text(row->Panel), HasSubstr("Exchange")) << "nothing is given for free";
    Click(row, "OnGetRewardClick");
    const auto box = Opened<PanelActiveMessageBox>();
    Picture("events_exchange.png");
    // Four exchanges are left, but 7 pieces at 2 each pay for only three. The smaller number wins,
    // which gives 3/3 and a cost of 6 out of 7.
    Click(box, "OnMaxClick");
    EXPECT_EQ(Text(box->ChangeLb), "3/3");
    EXPECT_EQ(Text(box->CostLb), "6/7");
    EXPECT_EQ(Text(box->GoodsLeft), "7  Market order");
    EXPECT_EQ(Text(box->GoodsRight), "10  Gems");
    Click(box, "OnReduceClick");
    Click(box, "OnConfirmClick");
    // One less than the most, after a single step down. The count goes to the server as the number
    // of exchanges, not of pieces.
    EXPECT_EQ(server.Last<LobbyRoleActivityGetRewardReq>()->rewardCount, 2);
    EXPECT_FALSE(IsOpen<PanelActiveMessageBox>());

    // The earlier one of five leaves four, so five used leaves none. The 7 pieces would still pay
    // for more, which shows that the limit alone keeps the box shut.
    task.rewardNum = 5;
    server.Send(LobbyRoleActivityListRep::Data{.activityList = {activity}});
    Settle();
    Click(row, "OnGetRewardClick");
    EXPECT_FALSE(IsOpen<PanelActiveMessageBox>()) << "none is left";
}

TEST_F(EventsTest, AChapterIsFollowedByTheNext)
{
    const auto second = Activity(1117, {{111701, 0}});
    // Both tasks of the first chapter are claimed already. What still lights the dot is the reward
    // for the chapter as a whole, which has a request of its own.
    Answer({Activity(1116, {{111601, 2}, {111602, 2}}), second});
    const auto events = Open<PanelEvents>();
    // The two chapters are separate activities but share one tab, which shows the one the player
    // has reached.
    EXPECT_THAT(Tabs(), ElementsAre("Growing up"));
    EXPECT_EQ(DotOf(ButtonOf(Group::Newbie)), "on");
    Picture("events_growth.png");
    server.Answer<LobbyRoleActivityGetStageRewardReq>(LobbyRoleActivityStageRewardRep::Data{.activityId = 1116});
    Click(PageOf<PanelGrowthActivity>(), "OnOnReceiveClick");
    EXPECT_TRUE(IsOpen<PanelGoodsResultShowDialog>());
    EXPECT_THAT(Text(events->Panel), HasSubstr("Chapter 2"));
    // The next chapter has just one task, still open, so nothing is left to claim.
    EXPECT_EQ(DotOf(ButtonOf(Group::Newbie)), "off");
}

TEST_F(EventsTest, TheFirstPurchaseLeadsToItsGift)
{
    Answer({Activity(1115, {{111501, 0}})});
    Open<PanelEvents>();
    const auto page = PageOf<PanelFirstChargeActivity>();
    Picture("events_first.png");
    // Something was bought: the activity is asked for again.
    Answer({Activity(1115, {{111501, 1}})});
    // News about the player makes the client ask for the activities again. The page stays open
    // meanwhile and has to take up the new state, in which its gift can be claimed.
    server.Send(LobbySynRoleInfoRep::Data());
    Settle();
    Click(page, "OnGetRewardClick");
    EXPECT_THAT(server.Last<LobbyRoleActivityGetRewardReq>()->taskIds, ElementsAre(111501));
}

TEST_F(EventsTest, MeritsOfTheDayAreClaimedTogether)
{
    LobbyActivityPageInfoRes::Data page;
    auto merits = Activity(1122, {{112201, 1}, {112202, 1}, {112203, 0}});
    // Each task carries the same count of merits for the day, so the window shows 320 once and not
    // the sum of the three.
    for (const auto& [id, task] : merits->taskMap)
        task->progress = 320;
    page.activity.activityList = {merits};
    // This window gets its activity from a page request of its own, not from the general list.
    server.Answer<LobbyActivityPageInfoReq>(page);
    const auto window = Open<PanelBattleMeritMain>();
    Picture("merits.png");
    EXPECT_EQ(Text(window->GCurMeritText), "320");
    EXPECT_EQ(window->GTaskItemList->CountChildren(), 4);
    server.Answer<LobbyRoleActivityGetRewardReq>(
        LobbyRoleActivityRewardRep::Data{.activityId = 1122, .taskIds = {112201, 112202}, .state = 2});
    // One of the reward nodes is clicked, yet both finished tasks are claimed in a single request;
    // the third is still open and stays out.
    Click(window->GRewardNodeItemList->GetChild(1));
    EXPECT_THAT(server.Last<LobbyRoleActivityGetRewardReq>()->taskIds, ElementsAre(112201, 112202));
    EXPECT_EQ(server.Count<LobbyRoleActivityListReq>(), 1) << "the point on their button goes";
    EXPECT_TRUE(IsOpen<PanelGoodsResultShowDialog>());
}
