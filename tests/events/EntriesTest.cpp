/*
 * Checks the buttons that lead to events, and the offers, the survey and the missions that open
 * from the lobby. Which button shows, where it leads and what dot it has follow from table rows,
 * the servers' clock and what the player has seen. The tests therefore fill the tables, move the
 * clock with SetTime and ask again. Offers and missions arrive as messages from the server, and
 * Settle or Pass has to run before their effect is checked. Managers and the session are shared,
 * so some tests put Session::Lobby back at their end.
 */
#include "client/core/Session.h"
#include "client/core/time/UtilityTools.h"
#include "client/events/entries/EntryRedPoint.h"
#include "client/events/entries/EntryRules.h"
#include "client/events/entries/PanelActivityEntries.h"
#include "client/events/entries/PanelActivityEntryGroup.h"
#include "client/events/entries/PanelQuestionnaire.h"
#include "client/events/missions/LobbyMissionManager.h"
#include "client/events/offers/ConditionGiftManager.h"
#include "client/events/offers/PanelConditionGiftMain.h"
#include "client/session/battlefield/GameDataManager.h"
#include "client/session/login/LobbySession.h"
#include "client/session/player/AfterLogin.h"
#include "client/shop/pay/Catalogue.h"
#include "client/ui/goods/PanelGoodsResultShowDialog.h"
#include "client/ui/goods/PanelTaskComplete.h"
#include "client/ui/panels/PopGuidePanelManager.h"
#include "config/tables/entry.h"
#include "config/tables/mission.h"
#include "config/tables/shop.h"
#include "engine/device/Preferences.h"
#include "protocol/messages/ls/common.h"
#include "tests/events/EventsTest.h"

using testing::ElementsAre;
using testing::HasSubstr;

// The buttons that lead to events, by the servers' clock.
class EntriesTest : public EventsTest {
protected:
    static constexpr int64_t Hour = 3'600'000;
    // Two hours before midnight and before the end of the month, so that adding a few hours
    // changes the day and the month at once.
    static constexpr int64_t Evening = 1769896800000; // 31 January 2026, 22:00 UTC

    EntriesTest() { SetTime(Evening); }

    // Moves the servers' clock by starting the lobby's data anew; windows that are open notice it
    // when they next update.
    static void SetTime(int64_t time)
    {
        LobbySession::InitLobbyData({._sessionId = "S", .serverTimeWithTimeZone = time});
    }
    static void SetEntries(std::vector<EntryIndex> entries, std::vector<EntryLinks> links)
    {
        Content::SetRows<TEntryIndex>(std::move(entries));
        Content::SetRows<TEntryLinks>(std::move(links));
    }
    // The names of all entries that can be seen now, group by group, in the order of the manager.
    static Lines Names()
    {
        Lines names;
        for (const auto& group : ActiviteButtonManager::Instance()->GetGroups())
            for (const EntryIndex* entry : group)
                names.push_back(entry->name());
        return names;
    }
};

TEST_F(EntriesTest, EntriesBeginAndEndByTheServersCalendar)
{
    // The third entry leads to link 9, which has no row, so it is missing at both times although
    // no date limits it.
    SetEntries({{.id = 1, ._name = "Tomorrow", ._linkIds = "1", ._startTime = "2026-02-01"},
                {.id = 2, ._name = "Today", ._linkIds = "1", ._endTime = "2026-01-31 23:59:59"},
                {.id = 3, ._name = "Nowhere", ._linkIds = "9"}},
               {{.linkId = 1, ._linkTableName = "competition_season"}});
    EXPECT_THAT(Names(), ElementsAre("Today"));
    // 1 February, 1:00: the first entry has begun and the second ended at 23:59:59.
    SetTime(Evening + 3 * Hour);
    EXPECT_THAT(Names(), ElementsAre("Tomorrow"));
}

// One id for each day, also over the end of a month.
TEST_F(EntriesTest, ALinkCanLeadElsewhereEachDay)
{
    // The ids are counted from the entry's first day: 71 on that day, 72 on the next, 73 on the
    // third.
    const EntryLinks link{.linkId = 1, ._linkTableId = "71|72|73"};
    EXPECT_EQ(EntryRules::GetJumpId("2026-01-31", link), 71);
    // The entry begins tomorrow, so there is no id yet.
    EXPECT_EQ(EntryRules::GetJumpId("2026-02-01", link), -1);
    SetTime(Evening + 3 * Hour);
    EXPECT_EQ(EntryRules::GetJumpId("2026-01-31", link), 72);
    // 3 February, 1:00, is three days after the start, one more than the list has ids for.
    SetTime(Evening + 51 * Hour);
    EXPECT_EQ(EntryRules::GetJumpId("2026-01-31", link), -1);

    // Without an activity for today the events open as always.
    const EntryIndex entry{.id = 1, ._linkIds = "1", ._startTime = "2026-01-31"};
    // The clock still stands on 3 February, so the entry has no id for today.
    SetEntries({entry}, {{.linkId = 1, ._linkTableName = "activity_info", ._linkTableId = "71|72|73"}});
    Answer({Activity(1102, {}), Activity(1116, {})});
    ActiviteButtonManager::Instance()->OnJumpClick(entry);
    Settle();
    EXPECT_TRUE(ButtonOf(Group::Newbie)->IsSelected());
}

TEST_F(EntriesTest, ARedPointReturnsAfterItsHours)
{
    // Comes back on once 24 hours have passed since it was seen. The limit itself counts: off
    // after 23 hours, on after exactly 24.
    const EntryRedPoint point{"activity_info", 5, EntryRedPoint::AfterHours, 24};
    EXPECT_TRUE(point.IsOn(false));
    point.SetSeen();
    SetTime(Evening + 23 * Hour);
    EXPECT_FALSE(point.IsOn(false));
    SetTime(Evening + 24 * Hour);
    EXPECT_TRUE(point.IsOn(false));

    const EntryRedPoint once{"activity_info", 6, EntryRedPoint::UntilSeen};
    EXPECT_TRUE(once.IsOn(false));
    once.SetSeen();
    EXPECT_FALSE(once.IsOn(false));
    // The default of 1 makes a missing key fail the test: only a stored 0 passes. The key ends in
    // the table and the id given to the point, and changing its form would bring back points that
    // players have already seen.
    EXPECT_EQ(Preferences::GetInt("7_activity_info_6", 1), 0) << "as all clients keep it on a device";
}

// A pass has a point of its own until it is bought. What can be claimed behind another link is more urgent.
TEST_F(EntriesTest, WhatIsForSaleHasABluePoint)
{
    const EntryIndex entry{.id = 1, ._linkIds = "1|2"};
    // Link 1 leads to the pass and link 2 to an activity with one task.
    SetEntries({entry}, {{.linkId = 1, ._linkTableName = "activity_info", ._linkTableId = "1114"},
                         {.linkId = 2, ._linkTableName = "activity_info", ._linkTableId = "1101"}});
    // Reports both activities anew, with the pass bought or not and the task in the given state,
    // and returns where the button would lead and its dot.
    const auto look = [&](int32_t isBought, int32_t taskState) {
        const auto pass = Activity(1114, {{111401, 0}});
        pass->used = isBought;
        DeadlineMissionManager::Instance()->OnLobbyRoleActivityListRep(
            {.activityList = {pass, Activity(1101, {{110101, taskState}})}});
        const auto jump = ActiviteButtonManager::Instance()->GetJumpData(entry);
        return std::pair(jump.jumpId, jump.dot);
    };
    using Dot = ActiviteButtonManager::Dot;
    EXPECT_EQ(look(0, 0), std::pair(1114, Dot::Blue));
    // A reward that waits wins over the pass, although the pass is the first link.
    EXPECT_EQ(look(0, 1), std::pair(1101, Dot::Red));
    // With nothing to buy or to claim, the button leads to the first link without a dot.
    EXPECT_EQ(look(DeadlineActiveInfo::Bought, 0), std::pair(1114, Dot::None));
}

TEST_F(EntriesTest, EntriesOfAGroupTakeTurnsInOnePlace)
{
    // A and B share group 5 and C is alone in group 2, so three entries need two places.
    SetEntries({{.id = 1, ._name = "A", .group = 5, .order = 2, ._linkIds = "1"},
                {.id = 2, ._name = "B", .group = 5, .order = 1, ._linkIds = "1"},
                {.id = 3, ._name = "C", .group = 2, .order = 3, ._linkIds = "1"}},
               {{.linkId = 1, ._linkTableName = "competition_season"}});
    const auto column = Open<PanelActivityEntries>();
    ASSERT_EQ(column->GGroupList->CountChildren(), 2);
    EXPECT_THAT(Text(column->GGroupList->GetChild(0)), HasSubstr("C"));
    Click(column, "OnFoldClick");
    // Unfolded, each entry has a place of its own.
    EXPECT_EQ(column->GGroupList->CountChildren(), 3);
}

// --- Offers

TEST_F(EntriesTest, AnOfferIsShownSeenAndBought)
{
    // The durations are minutes: the offers last two hours and half an hour from the time in the
    // message.
    Content::SetRows<TConditionGiftpackage>(
        {{.id = 1, ._name = "Long", .duration = 120, .costType = 2, .costVaule = 80, ._reward = "2001_3"},
         {.id = 2, ._name = "Short", .duration = 30, .costType = 2, .costVaule = 10, ._reward = "2002_1"}});
    server.Send(LobbyConditionGiftRes::Data{
        .giftList = {Share(ConditionGiftInfo{1, Evening}), Share(ConditionGiftInfo{2, Evening}),
                     Share(ConditionGiftInfo{77, Evening})}}); // no table knows the last one
    // The manager takes the place of the session until the last line, which empties it again for
    // the tests that follow.
    Session::Lobby = ConditionGiftManager::Instance();
    Settle();
    server.Answer<GetGemShopReq>(GetGemShopRep::Data{});
    // The reply names offer 2 because the window opens on the one that ends first and reports that
    // one as seen.
    server.Answer<LobbyConditionGiftReadReq>(LobbyConditionGiftReadRes::Data{.id = 2});
    const auto window = Open<PanelConditionGiftMain>(0);
    // Sorted by the time that is left, not by id. Offer 77 has no row in the table and gets no
    // page.
    EXPECT_THAT(Texts(window->GPageList), ElementsAre(HasSubstr("Short"), HasSubstr("Long")));
    EXPECT_FALSE(ConditionGiftManager::Instance()->IsNewConditionGift(2));
    // Offer 1 has not been looked at, so there is still something new.
    EXPECT_TRUE(ConditionGiftManager::Instance()->IsHaveNewGift());
    Picture("offers.png");
    server.Answer<LobbyConditionGiftBuyReq>(LobbyConditionGiftBuyRes::Data{.id = 2});
    ConditionGiftManager::Instance()->OnConditionGiftBuyReq(2);
    Settle();
    EXPECT_FALSE(IsOpen<PanelConditionGiftMain>());
    // Closing the window after the purchase must not pass over offer 1 and report it as seen.
    EXPECT_EQ(server.Count<LobbyConditionGiftReadReq>(), 1) << "nobody has seen the other one";
    EXPECT_TRUE(IsOpen<PanelGoodsResultShowDialog>());
    EXPECT_FALSE(ConditionGiftManager::Instance()->IsHaveGift(2));
    // Exactly 120 minutes after its start the long offer is over too.
    SetTime(Evening + 2 * Hour);
    EXPECT_FALSE(ConditionGiftManager::Instance()->IsShowConditionGift());
    Session::Lobby = {};
}

TEST_F(EntriesTest, AnOfferThatIsPaidForIsNotOfferedAgainBeforeItArrives)
{
    // For this type of cost the value is the id of an item in the store, the same 901 that is paid
    // below.
    Content::SetRows<TConditionGiftpackage>({{.id = 1, .duration = 120, .costType = 3, .costVaule = 901}});
    const auto offers = ConditionGiftManager::Instance();
    // The lobby sends the same list each time, as it would while it hasn't heard of the payment.
    const auto isOffered = [&] {
        server.Send(LobbyConditionGiftRes::Data{.giftList = {Share(ConditionGiftInfo{1, Evening})}});
        Settle();
        return offers->IsHaveGift(1);
    };
    EXPECT_TRUE(isOffered());
    Catalogue::Instance()->OnPaid(Share(GemItemBean{.itemId = 901}));
    // The list still has the offer, but the payment is remembered and keeps it out.
    EXPECT_FALSE(isOffered());
}

TEST_F(EntriesTest, AnOfferOpensByItselfInTheFirstFreeFrame)
{
    SetEntries({{.id = 1, ._linkIds = "1"}}, {{.linkId = 1, .entryType = EntryRules::ConditionGift}});
    // The notice type is what lets the offer open without a click.
    Content::SetRows<TConditionGiftpackage>({{.id = 1, .duration = 120, .noticeType = 1}});
    server.Send(LobbyConditionGiftRes::Data{.giftList = {Share(ConditionGiftInfo{1, Evening})}});
    Session::Lobby = ConditionGiftManager::Instance();
    const auto windows = UIManager::Instance();
    // While a guide is on the screen the offer has to wait, however many frames pass.
    windows->SetIsShowGuidePanel(true);
    const auto column = windows->AddSceneUI<PanelActivityEntries>();
    Pass(2);
    EXPECT_FALSE(windows->Popuping());
    windows->SetIsShowGuidePanel(false);
    Pass(1.1);
    EXPECT_TRUE(windows->Popuping());
    // Closed by hand, so that the click below is what opens it the second time.
    windows->RemovePopupPanel<PanelConditionGiftMain>();
    const auto button = column->Owner().GetBelow<PanelActivityEntryGroup>(true)->GEntryList->GetChild(0);
    // Two hours less the seconds that have passed; the last digit is left open, so anything from
    // 01:59:50 to 01:59:59 fits.
    EXPECT_THAT(Text(button), HasSubstr("01:59:5"));
    Click(button);
    Pass(0.1);
    EXPECT_TRUE(windows->Popuping());
    windows->RemoveAllPopPanel();
    // Moves the clock to the very end of the offer; a frame later its button has to be gone
    // without the column being opened again.
    SetTime(Evening + 2 * Hour);
    Pass(0.1);
    EXPECT_EQ(column->GGroupList->CountChildren(), 0) << "it has ended";
    Session::Lobby = {};
}

TEST_F(EntriesTest, ABattleIsAskedForItsOffers)
{
    // The login leads straight back into it.
    Preferences::SetText("CurAccount", "D@1");
    // Makes the login find a battle that is still running.
    GameDataManager::SetBattleInstanceId(1);
    GameDataManager::SetIsInBattle(true);
    AfterLogin::Run();
    server.Send(EnterBattleFromLobbyRep::Data{}, NetChannelType::Battle);
    Settle();
    // Within a battle the offers come from the battle's server, and the lobby must not be asked as
    // well.
    EXPECT_EQ(server.Count<LogicConditionGiftReq>(), 1);
    EXPECT_EQ(server.Count<LobbyConditionGiftReq>(), 0);
}

// --- The survey and the missions

TEST_F(EntriesTest, ASurveyGivesItsRewardOnce)
{
    // The id of the survey that waits for this role; 0 means that there is none.
    Session::RoleData->questionId = 1;
    Content::SetRows<TSurvey>({{.id = 1,
                                ._title = "Survey",
                                ._url = "nowhere",
                                ._rewardItem = "12,30|2001,1",
                                ._endTime = "2026-02-01 22:00:00"}});
    const auto panel = Open<PanelQuestionnaire>();
    EXPECT_EQ(panel->RewardList->CountChildren(), 2);
    // The survey ends at 22:00 on the next day, exactly 24 hours from now.
    EXPECT_EQ(Text(panel->GTimeText), "1D");
    ClickItem(panel->RewardList, 0);
    EXPECT_EQ(UIManager::Instance()->PopupNum(), 1) << "its rewards open nothing";
    // When the reward is refused, the survey has to stay open for another try.
    server.Answer<LobbyQuestionRewardReq>(LobbyQuestionRewardRes::Data{.code = 1});
    Click(panel, "OnQuestionnaireClick");
    EXPECT_EQ(Session::RoleData->questionId, 1);
    Picture("questionnaire.png");
    server.Answer<LobbyQuestionRewardReq>(LobbyQuestionRewardRes::Data{});
    // The 30 gems come from the role's data, which is asked for again after the reward, and not
    // from a sum made on the device.
    server.Answer<LobbySynRoleInfoReq>(LobbySynRoleInfoRep::Data{.gem = 30});
    Session::Lobby = panel;
    Click(panel, "OnQuestionnaireClick");
    EXPECT_EQ(Session::RoleData->questionId, 0);
    EXPECT_EQ(GameUtils::GemNum(), 30);
}

TEST_F(EntriesTest, AFinishedMissionAsksToBeHandedInOnce)
{
    Content::SetRows<TMission>({{.id = 1, ._name = "First"}, {.id = 2, ._name = "Second"}});
    const auto missions = LobbyMissionManager::Instance();
    // Reports one main mission as the lobby does; state 0 is still running and state 1 is
    // finished.
    const auto tell = [&](int32_t id, uint8_t state) {
        server.Send(SynMissionDataRep::Data{.curMainMissionList = {Share(MissionData{.id = id, .state = state})}});
        Settle();
    };
    tell(1, 0);
    EXPECT_FALSE(IsOpen<PanelTaskComplete>());
    // Any other window will do here: the dialog must not cover what the player is looking at.
    Open<PanelConditionGiftMain>();
    tell(1, 1);
    EXPECT_FALSE(IsOpen<PanelTaskComplete>()) << "the player does something else";
    UIManager::Instance()->RemoveAllPopPanel();
    // The finished mission was kept, so a frame without windows is enough for the dialog to open.
    Pass(0.1);
    ASSERT_TRUE(IsOpen<PanelTaskComplete>());
    // The reply brings the next mission, which isn't finished, so the dialog closes and doesn't
    // open again.
    server.Answer<SubmitMissionReq>(
        SubmitMissionRep::Data{.missionId = 1, .curMainMissionList = {Share(MissionData{.id = 2})}});
    Click(Opened<PanelTaskComplete>(), "OnRewardClick");
    EXPECT_EQ(missions->ProgressMission()->Proto->id, 2);
    EXPECT_FALSE(IsOpen<PanelTaskComplete>());
}
