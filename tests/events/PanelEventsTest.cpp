/*
 * Drives the events window against scripted replies and checks which tab, page and red point it
 * shows. A test scripts its replies first, because opening the window or calling Settle makes it
 * work with whatever the server has ready by then. It then clicks groups in Tab1List and tabs in
 * Tab2List and reads the texts and controller pages that result. PanelEvents is reached through
 * its Instance, so the helpers and a test look at the same window. Replies stay in force until
 * they are replaced, so a later request gets the old state unless a test scripts a new one.
 */
#include "client/core/ConfigSets.h"
#include "client/events/DeadlineMissionManager.h"
#include "client/events/PanelTakeLeadMain.h"
#include "client/events/notices/PanelAnnouncementDialog.h"
#include "client/events/notices/PanelAnnouncementMain.h"
#include "client/events/sales/PanelEventsGiftStore.h"
#include "client/events/sales/PanelMonthCard.h"
#include "client/events/sales/PanelMonthCardItem.h"
#include "client/session/reports/Monitor.h"
#include "client/session/scenes/PanelEnterGameMain.h"
#include "client/shop/pay/Catalogue.h"
#include "client/ui/goods/PanelGoodsResultShowDialog.h"
#include "config/tables/shop.h"
#include "engine/device/Preferences.h"
#include "tests/events/EventsTest.h"

using testing::ElementsAre;
using testing::HasSubstr;

// Notices 1 and 2 carry goods, and their times run against their ids, so sorting by id and sorting
// by time give different lists.
static LobbyVersionNoticeRes::Data Notices()
{
    const auto notice = [](int64_t id, const char* title, int64_t time) {
        return Share(VersionNotice{.id = id,
                                   ._title = title,
                                   ._content = std::string("About ") + title,
                                   .effectiveTime = time,
                                   .appendix = {{12, 50}}});
    };
    return {.versionNotices = {{1, notice(1, "Old", 5)},
                               {2, notice(2, "New", 9)},
                               {3, Share(VersionNotice{.id = 3, .effectiveTime = 20})}}}; // says nothing
}

TEST_F(EventsTest, NoticesAreRedUntilTheyAreRead)
{
    server.Answer<LobbyVersionNoticeReq>(Notices());
    const auto events = Open<PanelEvents>();
    EXPECT_FALSE(IsShown(ButtonOf(Group::GrowthFund))) << "there is none";
    EXPECT_FALSE(Tabs().empty()) << "the first group that has something";
    EXPECT_EQ(DotOf(ButtonOf(Group::Notify)), "on");
    Click(ButtonOf(Group::Notify));
    // Newest first: time 9 stands before 5. Notice 3 has the latest time, 20, and would lead the
    // list if one without title and content were not left out.
    EXPECT_THAT(Tabs(), ElementsAre("New", "Old"));
    EXPECT_THAT(Text(events->Panel), HasSubstr("About New"));
    Picture("events_notice.png");
    // Choosing the group opens its first tab, which counts as reading "New". One of the two is
    // still unread, so the point stays until the second click.
    EXPECT_EQ(DotOf(ButtonOf(Group::Notify)), "on") << "the old one is unread";
    ClickItem(events->Tab2List, 1);
    EXPECT_THAT(Text(events->Panel), HasSubstr("About Old"));
    EXPECT_EQ(DotOf(ButtonOf(Group::Notify)), "off");
}

TEST_F(EventsTest, AJumpFindsItsTabBeforeAndAfterTheWindowHasAny)
{
    Answer({Activity(1101, {{110101, 1}}), Activity(1102, {{110201, 0}}), Activity(1105, {})});
    // The jump is asked for before the first Settle, while the window has no tabs yet. It has to
    // be kept until the activities have arrived.
    const auto events = UIManager::Instance()->AddPopupPanel<PanelEvents>();
    events->JumpActivityTab({1102});
    Settle();
    EXPECT_THAT(Text(events->Panel), HasSubstr("Orders of the day"));
    // The ids are candidates: 77 is not among the activities, so the jump goes on to 1105.
    events->JumpActivityTab({77, 1105});
    Settle();
    EXPECT_THAT(Text(events->Panel), HasSubstr("A new kind of battle"));
    events->JumpActivityTab({77}); // it has ended
    Settle();
    EXPECT_FALSE(Tabs().empty());
    // The id stands between the underscore and "Finish". 77 was looked for and not found, so it is
    // marked; 1105 was found and keeps 0.
    EXPECT_EQ(Preferences::GetInt("7_77Finish"), 1) << "the lobby's button for it goes";
    EXPECT_EQ(Preferences::GetInt("7_1105Finish"), 0);
}

// The makers' statistics know a visit by its tab, which comes first.
TEST_F(EventsTest, ATabIsReportedBeforeItsGroup)
{
    struct : AnalyticsService {
        void Track(const std::string& event, const ReportValues&) override { events.push_back(event); }
        Lines events;
    } reports;
    // The window opens before the service is set, so the visits that opening itself may report
    // stay out of the list.
    Open<PanelEvents>();
    AnalyticsService::Set(&reports);
    Monitor::IsInit = true;
    Click(ButtonOf(Group::Subscribe));
    // The service is a local object, so it has to be taken out again before the test ends, or the
    // pointer would outlive it.
    AnalyticsService::Set(nullptr);
    EXPECT_EQ(reports.events, (Lines{"e_activityTab2", "e_activityTab1"}));
}

// Two activities share a page: each tab shows its own, also when it has ended while the player was here.
TEST_F(EventsTest, ATabNeverShowsAnotherActivity)
{
    Answer({Activity(1101, {{110101, 1}}), Activity(1102, {{110201, 0}})});
    const auto events = Open<PanelEvents>();
    EXPECT_THAT(Text(events->Panel), HasSubstr("Take part in a battle"));
    // Send pushes a list that nobody asked for. Activity 1102 is gone from it, while its tab still
    // stands in the window.
    server.Send(LobbyRoleActivityListRep::Data{.activityList = {Activity(1101, {{110101, 1}})}});
    Settle();
    ClickItem(events->Tab2List, 1);
    // The two activities share a page, so the page still holds what 1101 showed. The tab has to
    // bring its own activity along instead of searching the newest list, where 1102 is no longer
    // found.
    EXPECT_THAT(Text(events->Panel), HasSubstr("Orders of the day"));
}

TEST_F(EventsTest, MonthCardsAreRedUntilTheLastHasGivenItsReward)
{
    const auto card = [](int32_t id) { return Share(MothcardBean{.id = id, .monthCardState = 1, .monthCardDays = 9}); };
    server.Answer<GetMonthcardListReq>(GetMonthcardListRep::Data{.monthcardList = {card(1), card(2)}});
    // The reply carries nothing about the cards, and the scripted list goes on giving state 1 for
    // both. The point can therefore go out only by what the client notes itself after each claim.
    server.Answer<GainMonthcardReq>(GainMonthcardRep::Data{});
    const auto events = Open<PanelEvents>();
    Click(ButtonOf(Group::GiftStore));
    // The month cards are the last tab of their group, so the index is taken from the count and
    // does not depend on how many sales come before.
    ClickItem(events->Tab2List, events->Tab2List->CountChildren() - 1);
    const auto cards = PageOf<PanelMonthCard>()->ItemList->Owner().GetAllBelow<PanelMonthCardItem>();
    Click(cards[0], "OnGetRewardClick");
    UIManager::Instance()->RemovePopupPanel<PanelGoodsResultShowDialog>();
    // One card of two has given its reward, so the group still has something to fetch.
    EXPECT_EQ(DotOf(ButtonOf(Group::GiftStore)), "on");
    Click(cards[1], "OnGetRewardClick");
    UIManager::Instance()->RemovePopupPanel<PanelGoodsResultShowDialog>();
    EXPECT_EQ(DotOf(ButtonOf(Group::GiftStore)), "off");
}

// The goods belong to the notice that was on show when the player took them.
TEST_F(EventsTest, ANoticesGoodsAreClaimedOnce)
{
    // Both windows below get this same object, so the second opening starts from the data that the
    // first one worked on.
    const auto notices = Share(Notices());
    const auto dialog = Open<PanelAnnouncementDialog>(notices);
    const auto page = [&] { return dialog->Panel->GetController("IsClaimed")->GetSelectedPage(); };
    Picture("notices.png");
    Click(dialog, "OnGetRewardClick");
    // The player moves on to "Old" before the reply to his claim for "New" arrives.
    ClickItem(dialog->TabList, 1);
    // The reply names notice 2 while notice 1 is on show. If it were booked on the visible notice,
    // "Old" would lose its goods and "New" could be claimed again.
    server.Send(LobbyCollectVersionNoticeRes::Data{.id = 2});
    Settle();
    EXPECT_EQ(page(), "open");
    ClickItem(dialog->TabList, 0);
    EXPECT_EQ(page(), "claimed");
    Click(dialog, "OnCloseClick");
    EXPECT_EQ(Open<PanelAnnouncementDialog>(notices)->RewardList->CountChildren(), 0);
}

TEST_F(EventsTest, EachNoticeIsReadFromItsBeginning)
{
    const auto notices = Share(Notices());
    // A hundred extra lines make the text taller than its view; a short text could not be
    // scrolled, and the check would prove nothing.
    for (const auto& [id, notice] : notices->versionNotices)
        for (int line = 0; line < 100; line++)
            notice->_content += "A long story.\n";
    const auto dialog = Open<PanelAnnouncementDialog>(notices);
    ExpectFromTop(dialog->GContentRichText->GetParent(), [&] { ClickItem(dialog->TabList, 1); });
}

// The lobby lists a present until it was taken, and other bags are bought after it.
TEST_F(EventsTest, ATakenPresentStaysAway)
{
    const auto bag = [](int32_t id) {
        return Share(PageGemItemBean{.itemId = id, .type = Catalogue::FreeGift, .productId = id});
    };
    LobbyActivityPageInfoRes::Data page;
    page.gemShop.gemItems = {bag(82), bag(83)};
    Content::SetRows<TLobbyGiftbag>({{.id = 82, .status = 1, .limitSingleCount = 1, .type = 82, ._tab = "5"},
                                     {.id = 83, .status = 1, .limitSingleCount = 1, .type = 82, ._tab = "5"}});
    Content::SetRows<TPayPrototype>({});
    server.Answer<CompressLobbyActivityPageInfoReq>(page);
    UIManager::Instance()->OpenPanel("PanelEvents", 82);
    Settle();
    // Puts a new list in place of the old reply, asks for the page again, as the open window does
    // not know of the change, and returns how many cards are left.
    const auto cardsOf = [&](std::vector<Shared<PageGemItemBean>> listed) {
        page.gemShop.gemItems = std::move(listed);
        server.Answer<CompressLobbyActivityPageInfoReq>(page);
        PanelEvents::SendLobbyActivityPageInfoReq();
        Settle();
        return PageOf<PanelEventsGiftStore>()->GItemList->CountChildren();
    };
    // Bag 82 was on show before and is missing from the new list. A page that merged the lists
    // instead of replacing them would count 2.
    EXPECT_EQ(cardsOf({bag(83)}), 1);
}

TEST_F(EventsTest, ABagWithAPageOfItsOwnIsTakenThere)
{
    // Both bags have the same type and a limit of one. Bought has buyCount 1 and is used up, so
    // the tab must come from Bag.
    constexpr int32_t Bought = 81, Bag = 82, TakeLead = 20;
    Content::SetRows<TLobbyGiftbag>({{.id = Bought, .status = 1, .limitSingleCount = 1, .type = TakeLead, ._tab = "5"},
                                     {.id = Bag,
                                      .status = 1,
                                      .diamond = 500,
                                      ._goodsIds = "2001|2002",
                                      ._goodsCounts = "3|5",
                                      ._officerIds = "",
                                      .limitSingleCount = 1,
                                      .type = TakeLead,
                                      ._typeName = "The lead",
                                      ._tab = "5"}});
    LobbyActivityPageInfoRes::Data page;
    // The item ids 8 and 9 differ from the product ids 81 and 82 on purpose: the row in
    // TLobbyGiftbag is found by productId, and OpenPanel below is given that id too.
    page.gemShop.gemItems = {
        Share(PageGemItemBean{.itemId = 8, .type = Catalogue::FreeGift, .productId = Bought, .buyCount = 1}),
        Share(PageGemItemBean{.itemId = 9, .type = Catalogue::FreeGift, .productId = Bag, .isHot = false})};
    server.Answer<CompressLobbyActivityPageInfoReq>(page);
    server.Answer<BuyFreeGiftBagReq>(BuyFreeGiftBagRep::Data{.goodsMap = {{12, 500}}});
    UIManager::Instance()->OpenPanel("PanelEvents", Bag);
    Settle();
    EXPECT_THAT(Tabs(), ElementsAre("The lead"));
    const auto lead = PageOf<PanelTakeLeadMain>();
    // The 500 diamonds make one entry, and the ids "2001|2002" with the counts "3|5" make two
    // more.
    EXPECT_EQ(lead->GItemList->CountChildren(), 3);
    Picture("events_lead.png");
    Click(lead, "OnBuyItemClick");
    EXPECT_TRUE(IsOpen<PanelGoodsResultShowDialog>());
    // The scripted page still lists the bag without a purchase, so the button's text follows from
    // the reply to the claim.
    EXPECT_EQ(Text(lead->BuyBtn), "Bought");
}
