/*
 * Checks the daily rewards: the plain sign-in, the calendar with missed days, and the first seven
 * days after registering. The replies give the state of each day, and the tests count how many
 * items show each controller page before and after a click. RoleProgress keeps the flags and
 * states that outlast a window, so it is checked along with the lists. A refused claim has to
 * leave all of this as it was.
 */
#include "client/core/Session.h"
#include "client/events/sevendays/PanelSevendaysLoginItem.h"
#include "client/events/sevendays/PanelSevendaysLoginMain.h"
#include "client/events/signin/PanelDailyCheckIn.h"
#include "client/events/signin/PanelDailySignInMain.h"
#include "client/events/signin/PanelMakeUpPop.h"
#include "client/session/player/RoleProgress.h"
#include "client/ui/goods/PanelGoodsResultShowDialog.h"
#include "config/tables/activity.h"
#include "config/tables/daily.h"
#include "config/tables/settings.h"
#include "tests/events/DaysTest.h"

using Pages = std::map<int, int>;

class SignInTest : public DaysTest {
protected:
    // Marks the given days as signed. The totalMap stays empty, so no reward for a number of days
    // counts as claimed unless a test adds it.
    static LobbyDailySignNewRes::Data Signed(std::initializer_list<int32_t> days, int32_t makeUpGoods = 0)
    {
        LobbyDailySignNewRes::Data reply{.makeUpGoodNum = makeUpGoods};
        for (const int32_t day : days)
            reply.signMap[day] = 1;
        return reply;
    }
    // Returns what the reward dialog lists and closes it, so that the next call cannot find the
    // same one. An empty text means that no dialog opened; time has to pass first, as the goods
    // appear one by one.
    std::string TakeReward()
    {
        Pass(1);
        const auto dialog = Opened<PanelGoodsResultShowDialog>();
        if (!dialog) return "";
        const std::string text = Text(dialog->RewardList);
        UIManager::Instance()->RemovePopupPanel<PanelGoodsResultShowDialog>();
        return text;
    }
};

TEST_F(SignInTest, ThePlainWayGivesTheNextRewardInLine)
{
    server.Answer<LobbyDailySignReq>(LobbyDailySignRes::Data{.isSign = false, .signNum = 3});
    const auto page = Open<PanelDailyCheckIn>();
    Picture("signin_plain.png");
    // Page 2 is taken, 1 is next and 0 is still to come: 3 + 1 + 27 make the 31 days of the month.
    EXPECT_EQ(CountPages(page->ItemList, "State_Change"), (Pages{{2, 3}, {1, 1}, {0, 27}}));
    EXPECT_EQ(Text(page->LblResetTime), "Days left this month: 21");
    // Opening the page asks with sign false, which must not use up the day's reward.
    EXPECT_FALSE(server.Last<LobbyDailySignReq>()->sign);
    EXPECT_FALSE(RoleProgress::CheckedIn);

    // Refused: the lobby only tells how it is.
    ClickItem(page->ItemList, 3);
    EXPECT_TRUE(server.Last<LobbyDailySignReq>()->sign);
    EXPECT_EQ(TakeReward(), "");
    server.Answer<LobbyDailySignReq>(LobbyDailySignRes::Data{.isSign = true, .signNum = 4});
    ClickItem(page->ItemList, 3);
    EXPECT_NE(TakeReward(), "");
    EXPECT_TRUE(RoleProgress::CheckedIn);
    EXPECT_EQ(CountPages(page->ItemList, "State_Change"), (Pages{{2, 4}, {0, 27}}));
}

TEST_F(SignInTest, TheCalendarTakesEachDayForItself)
{
    // The rows are out of order on purpose: the list is sorted by days, so 3 comes first. The row
    // that begins with 2 does not belong to this month.
    Content::SetRows<TDailySignTotal>({{1, 15, 2001, 1}, {1, 3, 2002, 1}, {1, 7, 2003, 1}, {2, 1, 2001, 1}});
    server.Answer<LobbyDailySignNewInfoReq>(Signed({1, 2, 4, 5}, 1));
    const auto page = Open<PanelDailySignInMain>();
    Picture("signin.png");
    // Today is the 10th. Days 1, 2, 4 and 5 are taken (2), the 10th is open (1), days 3, 6, 7, 8
    // and 9 were missed (3), and 21 are to come (0).
    ASSERT_EQ(CountPages(page->GItemList, "State_Change"), (Pages{{0, 21}, {1, 1}, {2, 4}, {3, 5}}));
    // Four signed days reach the reward for 3 but not those for 7 and 15.
    EXPECT_EQ(CountPages(page->GSumSignInRewardList, "State_Change"), (Pages{{0, 2}, {1, 1}}));
    EXPECT_TRUE(RoleProgress::SignInPoint);

    server.Answer<LobbyDailySignNewReq>(Signed({1, 2, 4, 5, 10}, 1));
    ClickItem(page->GItemList, 9);
    EXPECT_EQ(server.Last<LobbyDailySignNewReq>()->day, 10);
    EXPECT_NE(TakeReward(), "");
    EXPECT_TRUE(RoleProgress::SignInPoint) << "for the number of days";
    // The day is taken now, so a second click shows the goods and sends no request.
    ClickItem(page->GItemList, 9);
    EXPECT_EQ(server.Count<LobbyDailySignNewReq>(), 1);
    UIManager::Instance()->RemovePopupPanel(); // what the reward is good for

    auto claimed = Signed({1, 2, 4, 5, 10}, 1);
    // The key is the number of days that the reward is for, not a date.
    claimed.totalMap[3] = 1;
    server.Answer<LobbyDailySignNewTotalReq>(claimed);
    ClickItem(page->GSumSignInRewardList, 0);
    EXPECT_NE(TakeReward(), "");
    EXPECT_FALSE(RoleProgress::SignInPoint);
}

TEST_F(SignInTest, AMissedDayIsPaidForInItemsOrGems)
{
    // Making up a day costs 2 pieces of goods 2001.
    Content::SetRows<TClientConfig>({{._enumName = "eExtraSignGoods", ._value = "2001|2"}});
    server.Answer<LobbyDailySignNewInfoReq>(Signed({1, 2}, 1));
    server.Answer<LobbyDailySignNewReq>(Signed({1, 2}, 1));
    const auto page = Open<PanelDailySignInMain>();

    server.Answer<LobbyShopListReq>(
        LobbyShopListRep::Data{.shopItemList = {Share(ShopItemBean{.goodsId = 2001, .originalPrice = 50})}});
    ClickItem(page->GItemList, 2);
    const auto box = Opened<PanelMakeUpPop>();
    Picture("signin_makeup.png");
    // Two pieces at 50 each; the makeUpGoodNum of 1 takes nothing off the price.
    EXPECT_EQ(Text(box->GNeedDiamondText), "100");
    Click(box, "OnBuyClick");
    EXPECT_EQ(server.Last<LobbyDailySignNewReq>()->day, 3);
    // The reply still lists days 1 and 2 alone. A reward is shown when the day turns up as signed,
    // not merely because a reply came.
    EXPECT_EQ(TakeReward(), "") << "there was none";
    EXPECT_FALSE(IsOpen<PanelMakeUpPop>());

    // One gem short of the 100, so the purchase must stop before a request is sent.
    Session::RoleData->gem = 99;
    ClickItem(page->GItemList, 2);
    Click(Opened<PanelMakeUpPop>(), "OnBuyClick");
    EXPECT_EQ(server.Count<LobbyDailySignNewReq>(), 1);
}

TEST_F(SignInTest, TheFirstSevenDaysAreTakenOneByOne)
{
    // Each day has its state: 2 is taken, 1 can be taken, and a day that is missing counts as 0.
    // The first row holds days 1 to 3 and so shows one of each.
    Session::RoleData->sevenLoginMap = {{1, 2}, {2, 1}, {7, 1}};
    const auto window = Open<PanelSevendaysLoginMain>();
    Picture("seven_days.png");
    EXPECT_EQ(CountPages(window->GItemRow1List, "state"), (Pages{{2, 1}, {1, 1}, {0, 1}}));
    EXPECT_EQ(window->GItemRow2List->CountChildren(), 3);

    server.Answer<LobbySevenLoginGetRewardReq>(LobbySevenLoginGetRewarRes::Data{.code = 1320});
    ClickItem(window->GItemRow1List, 1);
    EXPECT_EQ(TakeNotice(), "1320");
    // After a refusal the day has to stay at 1, or the player could not try again.
    EXPECT_EQ(RoleProgress::OnGetSevendaysLogionStateByday(2), 1);
    server.Answer<LobbySevenLoginGetRewardReq>(LobbySevenLoginGetRewarRes::Data());
    Click(window->GSevendayCom);
    EXPECT_EQ(server.Last<LobbySevenLoginGetRewardReq>()->day, 7);
    EXPECT_EQ(RoleProgress::OnGetSevendaysLogionStateByday(7), 2);
    EXPECT_NE(TakeReward(), "");
}

TEST_F(SignInTest, TheFirstSevenDaysOpenOnceByThemselves)
{
    Session::RoleData->sevenLoginMap[1] = 1;
    Session::RoleData->registerTime = NewYear;
    Session::Battle = Object::Make("battle")->Add<SessionPlayer>();
    // Reports a rise in level and tells whether the window is open afterwards. An open window must
    // be removed before the next call, or that call would find the old one.
    const auto rise = [&](int32_t from, int32_t to) {
        PanelSevendaysLoginMain::AutoShowPanel({.oldLevel = from, .level = to});
        Pass(1);
        return IsOpen<PanelSevendaysLoginMain>();
    };
    EXPECT_FALSE(rise(1, 2));
    // Passing over level 3 does not count: the window opens on the step from 2 to 3.
    EXPECT_FALSE(rise(2, 4));
    EXPECT_TRUE(rise(2, 3));
    UIManager::Instance()->RemovePopupPanel<PanelSevendaysLoginMain>();
    EXPECT_FALSE(rise(2, 3)) << "on the next battlefield";
}
