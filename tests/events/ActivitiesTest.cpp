/*
 * Checks what the activity manager makes of the server's lists: order of tasks, what can be
 * claimed, what is bought, how long things last and which rewards are shown. The fixture fills the
 * config tables with a few activities, each test sends their state as the server would, and then
 * the manager is asked. The rows hold what an activity is and the messages how far the player has
 * come, joined by activity and task number.
 */
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/events/DeadlineMissionManager.h"
#include "client/events/LobbyGiftInfo.h"
#include "client/session/login/LobbySession.h"
#include "client/shop/pay/Catalogue.h"
#include "client/ui/goods/PanelGoodsResultShowDialog.h"
#include "config/tables/activity.h"
#include "config/tables/shop.h"
#include "engine/device/Preferences.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/LoggedIn.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;

class ActivitiesTest : public LoggedIn {
protected:
    // In milliseconds, while Hour is in seconds, so sums of both need the factor 1000.
    static constexpr int64_t Morning = 1767254400000; // 1 January 2026, 8:00 UTC
    static constexpr int64_t Hour = 3600;
    enum { Campaign = 1, Today = 2, Fund = 3, LongCampaign = 4, Season = 5, WarPass = 6 };
    // The order gives the numbers that the messages carry as state, from 0 to 3.
    enum { Open, Finished, Claimed, FreeClaimed };

    ActivitiesTest()
    {
        // A reward is an item and its count, with a bar between several: the second row gives one
        // of 2001 and 20 of 13. Both rows hold item 13, which the test of claims needs, and the
        // third has no reward.
        Content::SetRows<TActivityTask>(
            {{.taskId = 11, ._reward = "13,500"}, {.taskId = 12, ._reward = "2001,1|13,20"}, {.taskId = 13}});
        const ActivityInfo campaign{.id = Campaign,
                                    ._limitTimeOpenTime = "2026-01-01",
                                    ._limitTimeCloseTime = "2026-04-09 23:59:59",
                                    .type = 1,
                                    ._taskId = "11|12|13"};
        // All six start as the same row, so a test that tells two of them apart depends only on
        // the fields changed here.
        ActivityInfo today = campaign, fund = campaign, longer = campaign, season = campaign, pass = campaign;
        today.id = Today, today.type = ActivityType::Tasks, today.resetType = 1, today._limitTimeEndTime = "2026-03-01";
        fund.id = Fund, fund.type = ActivityType::GrowthFund;
        // Closes at midnight, one second after the campaign. The limit for an activity that counts
        // as lasting forever lies between the two, at 99 days from the opening day.
        longer.id = LongCampaign, longer._limitTimeCloseTime = "2026-04-10";
        season.id = Season, season.type = ActivityType::Season;
        pass.id = WarPass, pass.type = ActivityType::Pass;
        Content::SetRows<TActivityInfo>({campaign, today, fund, longer, season, pass});
        manager = DeadlineMissionManager::Instance();
    }

    static Shared<ActivityData> Activity(int32_t id, const std::vector<std::pair<int32_t, int32_t>>& tasks = {})
    {
        // Sets only the numbers and states; all other fields keep their defaults.
        const auto activity = Share(ActivityData{.activityId = id});
        for (const auto& [task, state] : tasks)
            activity->taskMap[task] = Share(TaskData{.taskId = task, .state = state});
        return activity;
    }
    void Tell(std::vector<Shared<ActivityData>> activities)
    {
        server.Send(LobbyRoleActivityListRep::Data{.activityList = std::move(activities)});
        // The message has to be worked through before the manager is asked, or it would answer
        // from the list before.
        Settle();
    }
    bool CanGet(int32_t id) const
    {
        // The manager also wants to tell which kind of point to show, which most tests don't need.
        bool isBlue = false;
        return manager->GetActiveCanGetById(id, isBlue);
    }

    Ref<DeadlineMissionManager> manager;
};

TEST_F(ActivitiesTest, WhatCanBeClaimedStandsFirstAndWhatIsDoneLast)
{
    // Given out of order on purpose, with the numbers not following the states. Expected is
    // finished, open, claimed, then free part claimed. Task 14 has no row in the table and still
    // keeps its place.
    Tell({Activity(Campaign, {{14, FreeClaimed}, {11, Claimed}, {12, Open}, {13, Finished}})});
    std::vector<int32_t> ids;
    for (const auto& task : manager->GetActiveInfoById(Campaign)->tasks)
        ids.push_back(task->_taskId);
    EXPECT_THAT(ids, ElementsAre(13, 12, 11, 14));
}

TEST_F(ActivitiesTest, WhatWaitsElsewhereIsKnownAfterALookAtTheSeason)
{
    Tell({Activity(Campaign, {{11, Finished}}), Activity(Season, {{12, Finished}})});
    // This answer speaks of the season alone, so it must replace the season's state and leave the
    // campaign's finished task as it was.
    manager->OnSeasonActivities({.activityList = {Activity(Season, {{12, Claimed}})}});
    EXPECT_TRUE(CanGet(Campaign));
    EXPECT_FALSE(manager->CanGetSeasonReward());
}

TEST_F(ActivitiesTest, APassThatIsPaidForIsNotSoldAgainBeforeItArrives)
{
    // Paid for before the list arrives, and the list itself says nothing of a purchase. The
    // manager has to remember it by the product's number, so the fund beside it stays unsold.
    Catalogue::Instance()->OnPaid(
        Share(GemItemBean{.itemId = 5, .type = Catalogue::activityPass, .productId = WarPass}));
    Tell({Activity(WarPass), Activity(Fund)});
    EXPECT_TRUE(manager->GetActiveInfoById(WarPass)->IsBought());
    EXPECT_FALSE(manager->GetActiveInfoById(Fund)->IsBought());
}

TEST_F(ActivitiesTest, TheServersCalendarSaysHowLongAnActivityLasts)
{
    Tell({Activity(Campaign), Activity(Today), Activity(LongCampaign)});
    // This one starts anew each day, so what counts is the time from 8:00 to midnight and not the
    // closing date months away.
    EXPECT_EQ(manager->GetActiveInfoById(Today)->GetMissionEndLeftTime(), 16 * Hour);
    EXPECT_FALSE(manager->GetActiveInfoById(Campaign)->GetIsForeverMission());
    EXPECT_TRUE(manager->GetActiveInfoById(LongCampaign)->GetIsForeverMission());

    // Moves the server's time to 10 April, 8:00, after the close of all three. They leave the list
    // of active ones but can still be looked up, and the time left stops at 0 instead of turning
    // negative.
    LobbySession::InitLobbyData({._sessionId = "S", .serverTimeWithTimeZone = Morning + 99 * 24 * Hour * 1000});
    EXPECT_TRUE(manager->GetActiveMissions().empty());
    EXPECT_EQ(manager->GetActiveInfoById(Campaign)->GetGetRewardEndLeftTime(), 0);
}

TEST_F(ActivitiesTest, AClaimShowsItsRewardsOnce)
{
    Tell({Activity(Campaign, {{11, Finished}, {12, Finished}})});
    // The answer has to be in place before the claim is sent.
    server.Answer<LobbyRoleActivityGetRewardReq>(LobbyRoleActivityRewardRep::Data{
        .activityId = Campaign, .taskIds = {11, 12}, .state = Claimed, .rewardCount = 1});
    manager->sendGetLobbyRoleActivityGetReward(Campaign, 0, 1, {11, 12});
    Pass(2);
    // Item 13 comes from both tasks and is shown once with the sum, 500 + 20 = 520. With the one
    // of 2001 that makes exactly two entries.
    EXPECT_THAT(Texts(Opened<PanelGoodsResultShowDialog>()->RewardList), ElementsAre(HasSubstr("520"), HasSubstr("1")));
}

TEST_F(ActivitiesTest, AReminderThatIsOffHidesWhatCanBeClaimed)
{
    Tell({Activity(Campaign, {{11, Finished}}), Activity(Fund, {{11, Finished}}), Activity(WarPass, {{11, Finished}})});
    // Only the campaign is switched off; the fund and the pass hold the same finished task and
    // still report it.
    DeadlineMissionManager::SetReminder(Campaign, false);
    EXPECT_FALSE(CanGet(Campaign));
    bool isBlue = false;
    EXPECT_TRUE(manager->GetActiveCanGetById(Fund, isBlue));
    EXPECT_TRUE(isBlue);
    EXPECT_TRUE(manager->GetActiveCanGetById(WarPass, isBlue));
    EXPECT_TRUE(isBlue);

    // One that the lobby only points to has no reminder.
    server.Send(LobbySynPoolRep::Data{._sessionId = "S", .activityPointIds = {77}});
    Settle();
    EXPECT_TRUE(CanGet(77));
}
