/*
 * Checks the officers' page of the shop: who is listed and in what order, which price is shown,
 * and how a purchase goes through gems, gold or the store. The officer table decides who is
 * offered and when, the lobby's items supply the prices in money, and the lobby's officer list
 * says who already serves. The constructor stops the clock's start at New Year 2026, and the dates
 * in the tests are chosen around that moment. A bought officer has to count as owned at once,
 * although the scripted officer list is not changed after a purchase.
 */
#include "client/officers/PanelOfficerDetailMain.h"
#include "client/session/login/LobbySession.h"
#include "client/shop/officers/PanelOfficersShopMain.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/people/PanelAcquireOfficerDialog.h"
#include "client/ui/waiting/Waiting.h"
#include "config/tables/officer.h"
#include "protocol/messages/lobby/officer.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/WithStore.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

// Somebody who has been there since 2025.
class OfficersShopTest : public WithStore {
protected:
    static constexpr int64_t NewYear = 1767225600000; // 2026

    OfficersShopTest()
    {
        SkeinManager::LoadPackage(SkeinManager::Icons);
        // Registered one second before New Year, so a dividing date of 2026-01-01 makes this an
        // old role. It has to precede what is built on the server's time.
        LobbySession::InitLobbyData(
            {._sessionId = "S", .serverTimeWithTimeZone = NewYear, .registerTime = NewYear - 1000});
        const auto item = [](int32_t id, const char* ware, int32_t officer, int32_t cheaper) {
            return Share(GemItemBean{.itemId = id,
                                     ._waresId = ware,
                                     .price = 5,
                                     .type = Catalogue::Officer,
                                     .productId = officer,
                                     .limitBattleId = cheaper});
        };
        // Both items sell officer 1. The one whose limitBattleId is 1 is sold while his discount
        // runs, the other one afterwards.
        const GetGemShopRep::Data shop{.gemItems = {item(901, "usual", 1, 0), item(902, "lower", 1, 1)}};
        server.Answer<GetGemShopReq>(shop);
        server.Send(shop); // the login has asked
        Wait([] { return Catalogue::MapProductInfo.contains("usual"); });
        // Officer 3 already serves, and this stays the whole list even after a purchase.
        server.Answer<LobbyOfficerReq>(LobbyOfficerRep::Data{.officerList = {Share(OfficerInfo{.id = 3})}});
    }

    static OfficerInfoNew Officer(int32_t id, const char* name, int32_t quality = 3)
    {
        // For sale at 300 gems with no dates, so he is listed unless a test adds a condition.
        OfficerInfoNew officer{.id = id, ._name = name, .diamond = 300, .expType = 1, .qualityAssets = quality};
        return officer;
    }
};

TEST_F(OfficersShopTest, OfficersCostWhatTheirOfferSays)
{
    std::vector<OfficerInfoNew> officers{Officer(1, "Ada", 5), Officer(2, "Bea"), Officer(3, "Cid"), Officer(4, "Dan"),
                                         Officer(5, "Eve"),    Officer(6, "Fay"), Officer(7, "Gus"), Officer(8, "Hal")};
    // The discount ends 90 seconds after the clock's start, which reads as 1M30S. His dollar price
    // also takes the place of the 300 gems.
    officers[0].dollar = 10, officers[0]._discountEndTime = "2026/1/1 0:01:30";
    // With no price in gems the one in gold counts.
    officers[1].diamond = 0, officers[1].gold = 6000;
    // Dan starts a day too late and Eve has ended a day before, so neither is listed.
    officers[3]._startTime = "2026-01-02";
    officers[4]._endTime = "2025-12-31";
    officers[5].showNewOldtype = 1, officers[5]._diffNewOldTime = "2026-01-01"; // for old roles
    // Type 2 is for roles from that date on, and this one is a second older, so Gus is missing.
    officers[6].showNewOldtype = 2, officers[6]._diffNewOldTime = "2026-01-01";
    // From New Year to the first of May are 31 + 28 + 31 + 30 = 120 days, and three hours more:
    // 120D3H.
    officers[7]._endTime = "2026-05-01 03:00:00";
    Content::SetRows<TOfficerInfoNew>(officers);
    const auto page = Open<PanelOfficersShopMain>();
    // Ada comes first by her quality of 5. The others share quality 3 and follow by falling id: 8,
    // 6, 3, 2. Cid is listed although he already serves.
    EXPECT_THAT(Texts(page->GItemList), ElementsAre("Ada  1M30S  EUR 4.99  EUR 4.99", "Hal  120D3H  300", "Fay  300",
                                                    "Cid  Serves you", "Bea  6000"));
    Picture("shop_officers.png");
    const auto rows = page->GItemList->Owner().GetAllBelow<PanelOfficersShopItem>();

    server.Answer<LobbyBuyOfficerReq>(LobbyBuyOfficerRep::Data());
    // The fifth row is Bea. The click opens a question, and the request goes out after Agree.
    Click(rows[4], "OnBuyClick");
    EXPECT_FALSE(server.Last<LobbyBuyOfficerReq>()) << "a finger that scrolls buys nobody";
    Agree();
    EXPECT_EQ(server.Last<LobbyBuyOfficerReq>()->buyType, LobbyBuyOfficerReq::gold);
    EXPECT_TRUE(IsOpen<PanelAcquireOfficerDialog>());
    UIManager::Instance()->RemovePopupPanel<PanelAcquireOfficerDialog>();
    // The officer list still names just number 3, so this comes from the purchase itself.
    EXPECT_EQ(Texts(page->GItemList)[4], "Bea  Serves you");

    // One second past the end of the discount.
    Pass(91);
    EXPECT_EQ(Texts(page->GItemList)[0], "Ada  EUR 4.99") << "the usual price";
    // The rows are looked up again, as the list may have been filled anew since.
    Click(page->GItemList->Owner().GetAllBelow<PanelOfficersShopItem>()[0], "OnBuyClick");
    EXPECT_TRUE(Wait([this] { return IsOpen<PanelAcquireOfficerDialog>(); }));
    // Role 7 has been given item 901. Had the discount still counted, it would be 902.
    EXPECT_EQ(payments.Delivered().front().first, "7 901");
    EXPECT_EQ(Texts(page->GItemList)[0], "Ada  Serves you");
    UIManager::Instance()->RemoveAllPopPanel();
    const auto again = Open<PanelOfficersShopMain>();
    // A new page has no row to remember the purchase by, so it must be known outside the page.
    EXPECT_EQ(Texts(again->GItemList)[0], "Ada  Serves you") << "though not credited yet";
    Click(again->GItemList->Owner().GetAllBelow<PanelOfficersShopItem>()[0], "OnShowDetailClick");
    // He has a price of 300 gems in the table, and still must not be offered once he is paid for.
    EXPECT_FALSE(IsShown(Opened<PanelOfficerDetailMain>()->GDiamondBtn)) << "nor sold for gems";
}

TEST_F(OfficersShopTest, WhoeverBuysAnOfficerGoesOnAtOnce)
{
    OfficerInfoNew ada = Officer(1, "Ada");
    ada.dollar = 10;
    Content::SetRows<TOfficerInfoNew>({ada});
    const auto page = Open<PanelOfficersShopMain>();
    // The page has had its officer list by now. From here on a request for it stays open, so the
    // purchase may not wait for one.
    server.Ignore<LobbyOfficerReq>();
    Click(page->GItemList->Owner().GetBelow<PanelOfficersShopItem>(), "OnBuyClick");
    ASSERT_TRUE(Wait([this] { return IsOpen<PanelAcquireOfficerDialog>(); }));
    // Nothing may block the screen while that list is missing.
    EXPECT_FALSE(Waiting::IsAny());
    EXPECT_EQ(Texts(page->GItemList), Lines{"Ada  Serves you"});
}

TEST_F(OfficersShopTest, HisOwnPageAsksBeforeItSellsHim)
{
    Content::SetRows<TOfficerInfoNew>({Officer(2, "Bea")});
    server.Answer<LobbyBuyOfficerReq>(LobbyBuyOfficerRep::Data());
    const auto page = Open<PanelOfficersShopMain>();
    Click(page->GItemList->Owner().GetBelow<PanelOfficersShopItem>(), "OnShowDetailClick");
    Click(Opened<PanelOfficerDetailMain>(), "OnDiamondBuyClick");
    // Checked before Agree, since a request sent by the click alone would spend the gems unasked.
    EXPECT_FALSE(server.Last<LobbyBuyOfficerReq>());
    Agree();
    EXPECT_EQ(server.Last<LobbyBuyOfficerReq>()->buyType, LobbyBuyOfficerReq::diamond);
    // The shop's page lies below his own and has to show the purchase too.
    EXPECT_EQ(Texts(page->GItemList), Lines{"Bea  Serves you"});
}
