/*
 * Checks the pages inside the events window: the pass, growth, exchange, wheel and comeback
 * activities, and the page for subscribing. Most tests build an activity, let the lobby report it,
 * jump to its tab and take the page that appears. They then click and compare the request sent,
 * the state of the page's controllers and the dialog or notice that follows. Replies have to be
 * set before the jump or click that asks for them. Jumping to a tab again makes the page ask
 * again, which is how new replies reach a page that is already open.
 */
#include "client/core/ConfigSets.h"
#include "client/events/PanelSubscribeMain.h"
#include "client/events/comeback/PanelComebackInvitePage.h"
#include "client/events/comeback/PanelComebackMain.h"
#include "client/events/comeback/PanelComebackPage.h"
#include "client/events/exchange/PanelExchangeMultipleItem.h"
#include "client/events/exchange/PanelExchangeMultipleMain.h"
#include "client/events/growth/PanelGrowthActivity.h"
#include "client/events/missions/PanelDeadlineMissionItem.h"
#include "client/events/pass/PanelActivityPassMain.h"
#include "client/events/pass/PanelActivityPassRewardItem.h"
#include "client/events/pass/PassLevels.h"
#include "client/events/ranking/PanelRankActive.h"
#include "client/events/spin/PanelActivitySpinMain.h"
#include "client/officers/draw/PanelDrawOfficerRewardResult.h"
#include "client/session/player/Reminders.h"
#include "client/shop/pay/Catalogue.h"
#include "client/ui/goods/PanelGoodsResultShowDialog.h"
#include "config/tables/daily.h"
#include "protocol/messages/lobby/accountBind.h"
#include "protocol/messages/lobby/common.h"
#include "tests/events/EventsTest.h"

using testing::ElementsAre;
using testing::HasSubstr;

class EventPagesTest : public EventsTest {
protected:
    // The ids of the activities in the tables. Pass hides the inherited function of that name, so
    // time is moved with ClientTest::Pass in this class.
    enum { Exchange = 1110, Comeback = 1113, Pass = 1114, Growth = 1116, Race = 1118, Wheel = 1119 };

    // The events, with this activity alone.
    template <class Page>
    Ref<Page> OpenPage(const Shared<ActivityData>& activity)
    {
        // The list has to be answered before the window opens, since the jump needs the tab of
        // this activity.
        Answer({activity});
        Open<PanelEvents>()->JumpActivityTab({activity->activityId});
        Settle();
        return PageOf<Page>();
    }
    // Waits a second, reads the rewards of the dialog and closes it, so that the next call can't
    // see the same one again. Gives an empty text when no dialog is open, which is why the tests
    // compare with "".
    template <class Dialog>
    std::string Take()
    {
        ClientTest::Pass(1);
        const auto dialog = Opened<Dialog>();
        const std::string text = dialog ? Text(dialog->RewardList) : "";
        UIManager::Instance()->RemovePopupPanel<Dialog>();
        return text;
    }
    std::string TakeReward() { return Take<PanelGoodsResultShowDialog>(); }
    std::string TakePrize() { return Take<PanelDrawOfficerRewardResult>(); }
    // The name of the page a controller is on, which is how the panels express their states.
    static std::string State(const Ref<SkeinPanel>& panel, const char* controller)
    {
        return panel->Panel->GetController(controller)->GetSelectedPage();
    }
};

TEST_F(EventPagesTest, ThePassAddsRewardsToEachLevel)
{
    constexpr int32_t ScoreLevel = 118;
    // For this kind of task a score is written as the name of a level, so 0 has a name too.
    EXPECT_EQ(PassLevels::ToText({.tTaskLogicId = ScoreLevel}, 0), "Newcomer");
    // The states are 3 for taken, 1 for ready to be taken and 0 for not reached.
    const auto pass = Activity(Pass, {{111401, 3}, {111402, 1}, {111403, 0}});
    for (const auto& [id, task] : pass->taskMap)
        task->progress = 25;
    const auto page = OpenPage<PanelActivityPassMain>(pass);
    Picture("events_pass.png");
    EXPECT_EQ(Text(page->GActivityTitle), "Troops destroyed: 25");
    EXPECT_FALSE(page->GBuyBtn->IsEnabled()) << "the store hasn't told the price";
    const auto level = [&](int i) { return page->GItemList->GetChild(i)->Owner().Get<PanelActivityPassRewardItem>(); };
    // A level's bar counts only its own stretch: with 25 in all, 5 of 20 means that the third one
    // runs from 20 to 40.
    EXPECT_DOUBLE_EQ(level(2)->GProgress->GetValue(), 5);
    EXPECT_DOUBLE_EQ(level(2)->GProgress->GetMax(), 20);

    // The reply moves the second task to state 3, which leaves nothing to claim and turns the dot
    // off.
    ActivityPassGetRewardRes::Data reply{.activityId = Pass, .taskIds = {Share(ActivityPassBean{111402, 3, 25})}};
    reply.rewards[2002] = 1;
    server.Answer<ActivityPassGetRewardReq>(reply);
    EXPECT_EQ(DotOf(ButtonOf(Group::Special)), "on");
    Click(page, "OnGetAllClick");
    EXPECT_EQ(DotOf(ButtonOf(Group::Special)), "off");
    // The first task is taken already and the third isn't reached, so only the second is asked
    // for.
    EXPECT_THAT(server.Last<ActivityPassGetRewardReq>()->taskIds, ElementsAre(111402));
    EXPECT_NE(TakeReward(), "");
    Click(level(1)->GRewardLoader2); // not without the pass
    // The count stays at the one request of the button above.
    EXPECT_EQ(server.Count<ActivityPassGetRewardReq>(), 1);
    UIManager::Instance()->RemovePopupPanel();

    // The same activity is reported again, now as bought; the open page has to follow without
    // being opened anew.
    pass->used = DeadlineActiveInfo::Bought;
    server.Send(LobbyRoleActivityListRep::Data{.activityList = {pass}});
    Settle();
    EXPECT_EQ(State(page, "IsBuy"), "yes");
    Click(level(0)->GRewardLoader2);
    // Buying opens the second reward of every level reached, also of the first, which was taken
    // before. One click asks for both, and 111403 is still left out.
    EXPECT_THAT(server.Last<ActivityPassGetRewardReq>()->taskIds, ElementsAre(111401, 111402));
}

// The tabs of two activities of one kind share a page.
TEST_F(EventPagesTest, AnotherActivityIsReadFromItsTop)
{
    // Added to an id to make a second activity of the same kind.
    constexpr int32_t Other = 1000;
    std::map<int32_t, int32_t> tasks;
    for (int32_t task = 111401; task <= 111406; task++)
        tasks[task] = 0;
    std::vector<ActivityInfo> rows;
    std::vector<Shared<ActivityData>> activities;
    for (const int32_t id : {Pass, Growth, Exchange}) {
        ActivityInfo row = *Config<TActivityInfo>().Get(id);
        // Six rows from three tasks, each used twice, make the lists long enough to scroll.
        row._taskId = "501|502|503|501|502|503";
        rows.push_back(row);
        // The copy needs a group of its own, besides the id, to get a tab of its own.
        row.id = row.group = id + Other;
        rows.push_back(row);
        activities.insert(activities.end(), {Activity(id, tasks), Activity(id + Other, tasks)});
    }
    Content::SetRows<TActivityInfo>(rows);
    Answer(activities);
    const auto events = Open<PanelEvents>();
    // Sets the exchange's reply for every kind, since the exchange page asks for its goods
    // whenever it is shown and the others don't mind.
    const auto jump = [&](int32_t id) {
        server.Answer<LobbyGetExchangeActivityReq>(LobbyGetExchangeActivityRep::Data{.activityId = id});
        events->JumpActivityTab({id});
        Settle();
    };
    // Scrolls the page of one activity down and jumps to the other one of its kind. The scroll is
    // fetched once and read again after the jump, which works because both tabs use the same page.
    const auto test = [&]<class Page>(int32_t id, Ref<ui::List> Page::*list) {
        jump(id);
        const auto scroll = (PageOf<Page>().Get()->*list)->GetScroll();
        scroll->ScrollToBottom();
        // Without this a list too short to scroll would pass the check below for nothing.
        EXPECT_GT(scroll->GetPosition().y, 0) << id;
        jump(id + Other);
        EXPECT_EQ(scroll->GetPosition().y, 0) << id;
    };
    test(Pass, &PanelActivityPassMain::GItemList);
    test(Growth, &PanelGrowthActivity::GItemList);
    test(Exchange, &PanelExchangeMultipleMain::GItemList);
}

// Whoever has it already, on another device perhaps, doesn't pay again.
TEST_F(EventPagesTest, TheLobbyIsAskedBeforeAPassIsPaid)
{
    const auto page = OpenPage<PanelActivityPassMain>(Activity(Pass, {{111401, 0}}));
    // Puts the pass on sale: the product id ties item 9 of the store to this activity.
    Catalogue::MapGemItemBean[9] = Share(GemItemBean{.itemId = 9, .type = Catalogue::activityPass, .productId = Pass});
    // The page is open already and learns of the new price only by this signal.
    Catalogue::Changed().Raise();
    // The check before the payment is answered by a general reply that names the request it
    // belongs to; a code other than 0 stops the payment.
    server.Answer<CheckPayReq>(LobbyRequestRes::Data{.reqType = CheckPayReq::PROTOCOL_TYPE, .ret = 1320});
    Click(page, "OnBuyClick");
    EXPECT_EQ(server.Last<CheckPayReq>()->itemId, 9);
    EXPECT_NE(TakeNotice(), "");
    EXPECT_EQ(State(page, "IsBuy"), "no");
    // The catalogue is static and would keep the item for later tests.
    Catalogue::MapGemItemBean.clear();
}

TEST_F(EventPagesTest, TheWheelTurnsToWhatTheLobbyDraws)
{
    // Position 1 has been won already, and two turns are left.
    server.Answer<SpinOpenReq>(
        SpinOpenRep::Data{.activityId = Wheel, .posList = {1}, .resetCount = 2, .curItemCount = 2});
    const auto page = OpenPage<PanelActivitySpinMain>(Activity(Wheel, {}));
    Picture("events_wheel.png");
    // Used for each draw below, either pushed with Send or set as the reply.
    const SpinStartRep::Data won{.activityId = Wheel,
                                 .pos = 2,
                                 .curItemCount = 1,
                                 .drawRewardList = {Share(DrawRewardBean{.goodsId = 2001, .goodsNum = 1})}};

    // The answer comes while the wheel turns.
    Click(page, "OnSpinClick");
    // Two seconds without an answer: the wheel turns and must not show a prize yet.
    ClientTest::Pass(2);
    Picture("events_wheel_turns.png");
    EXPECT_FALSE(IsOpen<PanelDrawOfficerRewardResult>());
    // Keeps the state that the lobby would report in step with the draw: position 2 is won and one
    // turn is left.
    server.Answer<SpinOpenReq>(
        SpinOpenRep::Data{.activityId = Wheel, .posList = {1, 2}, .resetCount = 2, .curItemCount = 1});
    server.Send(won);
    ClientTest::Pass(2);
    // The answer has come, but four seconds after the click the wheel is still on its way to the
    // position.
    EXPECT_EQ(State(page, "pointer_ani"), "turning");
    ClientTest::Pass(2);
    EXPECT_NE(TakePrize(), "");
    EXPECT_EQ(Text(page->GCurItemCountText), "1");
    EXPECT_EQ(State(page, "pointer_ani"), "still");

    // It comes later than that.
    Click(page, "OnSpinClick");
    // After three seconds without an answer the player is told so.
    ClientTest::Pass(3);
    EXPECT_NE(TakeNotice(), "");
    // The lobby has drawn all the same, so a late answer still has to show the prize.
    server.Send(won);
    EXPECT_NE(TakePrize(), "");

    // Refused.
    server.Answer<SpinStartReq>(SpinStartRep::Data{.retCode = 1320, .activityId = Wheel});
    Click(page, "OnSpinClick");
    EXPECT_NE(TakeNotice(), "");
    // A refused draw must leave the button usable, or the wheel would be stuck.
    EXPECT_EQ(State(page, "spinBTN_grayed"), "ready");

    // Whoever doesn't want to wait, or looks at something else, has the prize at once.
    server.Answer<SpinStartReq>(won);
    Click(page, "OnSpinClick");
    // Leaves the tab while the wheel turns; the prize may not wait for an animation that nobody
    // sees.
    PanelEvents::Instance()->JumpDailySign();
    Settle();
    EXPECT_NE(TakePrize(), "");

    // Or closes everything.
    PanelEvents::Instance()->JumpActivityTab({Wheel});
    Settle();
    // The reply set for the last turn still holds for this one.
    Click(page, "OnSpinClick");
    // The prize is already won when the window goes, so its dialog has to open without the window.
    PanelEvents::Instance()->Owner().Destroy();
    EXPECT_NE(TakePrize(), "");
}

TEST_F(EventPagesTest, AnExchangeTakesWhatItShows)
{
    LobbyGetExchangeActivityRep::Data goods{.activityId = Exchange};
    // Pairs of an item and how many of it the player has.
    goods.goods = {{2002, 3}, {2005, 2}, {2001, 1}, {24, 50}};
    server.Answer<LobbyGetExchangeActivityReq>(goods);
    const auto page = OpenPage<PanelExchangeMultipleMain>(Activity(Exchange, {}));
    Picture("events_trading.png");
    const auto row = [&](int i) { return page->GItemList->GetChild(i)->Owner().Get<PanelExchangeMultipleItem>(); };
    EXPECT_EQ(State(row(0), "MissionButton_State"), "ready");
    EXPECT_EQ(State(row(1), "MissionButton_State"), "lacking");
    EXPECT_EQ(State(row(2), "MissionButton_State"), "closed");
    // Nine of each item from 2001 to 2009 are enough for the second row, which lacked something
    // before.
    for (int32_t id = 2001; id < 2010; id++)
        goods.goods[id] = 9;
    server.Answer<LobbyGetExchangeActivityReq>(goods);
    PanelEvents::Instance()->JumpActivityTab({Exchange});
    Settle();
    EXPECT_EQ(State(row(1), "MissionButton_State"), "ready");

    LobbyUseExchangeActivityRep::Data done{.taskId = 501};
    // The number of exchanges made for task 501, which uses up the row.
    done.activityMap[501] = 3;
    server.Answer<LobbyUseExchangeActivityReq>(done);
    Click(row(0), "OnGetRewardClick");
    // An exchange has to be confirmed before its request is sent.
    Agree();
    EXPECT_EQ(server.Last<LobbyUseExchangeActivityReq>()->taskId, 501);
    EXPECT_NE(TakeReward(), "");
    EXPECT_EQ(State(row(0), "MissionButton_State"), "done");
}

TEST_F(EventPagesTest, AWheelTurnsOnlyWhenTheLobbyHasToldHowItStands)
{
    ActivityInfo row = *Config<TActivityInfo>().Get(Wheel);
    // The end and the close lie three days apart, so the time shown tells which of the two the
    // page counts to.
    row._limitTimeOpenTime = "2026-01-01";
    row._limitTimeEndTime = "2026-01-02";
    row._limitTimeCloseTime = "2026-01-05";
    Content::SetRows<TActivityInfo>({row});
    // Without the lobby's answer the page doesn't know which positions are left, so the button has
    // to stay grey.
    server.Answer<SpinOpenReq>(SpinOpenRep::Data{.retCode = 1320, .activityId = Wheel});
    const auto page = OpenPage<PanelActivitySpinMain>(Activity(Wheel, {}));
    EXPECT_NE(TakeNotice(), "");
    EXPECT_EQ(State(page, "spinBTN_grayed"), "grey");
    EXPECT_THAT(Text(page->GLeftTimeText), HasSubstr("3D")) << "a wheel has no tasks that end before it";

    // All eight positions are won and one reset is left, so the wheel has to be reset before it
    // can turn.
    server.Answer<SpinOpenReq>(SpinOpenRep::Data{
        .activityId = Wheel, .posList = {0, 1, 2, 3, 4, 5, 6, 7}, .resetCount = 1, .curItemCount = 1});
    PanelEvents::Instance()->JumpActivityTab({Wheel});
    Settle();
    // A reset is answered like an opening; the empty list of positions makes all of them free
    // again.
    server.Answer<SpinResetReq>(SpinOpenRep::Data{.activityId = Wheel, .curItemCount = 1});
    Click(page, "OnResetClick");
    EXPECT_EQ(State(page, "state"), "spin");
    EXPECT_EQ(State(page, "spinBTN_grayed"), "ready");
}

// The first visit of a page earns something.
TEST_F(EventPagesTest, AVisitCountsOnlyWhereThereIsAPage)
{
    // The reward for the visit is still open, yet without a page to visit the click gives only a
    // notice and nothing is reported to the lobby.
    Reminders::RemindMap[static_cast<int32_t>(RemindType::DiscordLike)] = 1;
    Click(Open<PanelSubscribeMain>(), "OnDiscordClick");
    EXPECT_NE(TakeNotice(), "");
    EXPECT_EQ(server.Count<LobbyAccountBindReq>(), 0);
    // The reminders are static and have to be emptied for the next test.
    Reminders::RemindMap.clear();
}

TEST_F(EventPagesTest, AFriendsCodeBringsAGift)
{
    auto activity = Activity(Comeback, {{111301, 0}, {111302, 1}});
    // The player's own code; the one typed below is a friend's and has to be the one that is sent.
    activity->_ranCode = "XYZ";
    activity->type = 1;
    const auto page = OpenPage<PanelComebackMain>(activity);
    Picture("events_comeback.png");
    const auto own = page->Tab0->Owner().Get<PanelComebackPage>();
    EXPECT_THAT(Texts(own->GTaskList), ElementsAre(HasSubstr("Join three"), HasSubstr("Win a battle")));
    Type(own->GCodeInput, "ABC");
    LobbyUseActivityCodeRep::Data reply;
    reply.reward[12] = 50;
    server.Answer<LobbyUseActivityCodeReq>(reply);
    // Raises the event of the enter key by hand, since typing alone doesn't send the code.
    ui::Event enter(own->GCodeInput.Get());
    own->GCodeInput->onSubmit.Raise(enter);
    EXPECT_EQ(server.Last<LobbyUseActivityCodeReq>()->ranCode(), "ABC");
    EXPECT_NE(TakeReward(), "");
    // A code can be used once, so the input gives way to another state.
    EXPECT_EQ(State(own, "show"), "used");
    page->Panel->GetController("tab")->SetSelectedPage("invite");
    Settle();
    Picture("events_invite.png");
    const auto invite = page->Tab1->Owner().Get<PanelComebackInvitePage>();
    EXPECT_EQ(invite->GTaskList->CountChildren(), 2);
    Click(invite, "OnCopyClick");
    EXPECT_NE(TakeNotice(), "");
    Click(invite->GTaskList->GetChild(0)->Owner().Get<PanelDeadlineMissionItem>(), "OnReminderClick");
    Settle();
    // The reminder of a task updates the page, which must not throw the player back to the first
    // tab.
    EXPECT_EQ(State(page, "tab"), "invite");
}
