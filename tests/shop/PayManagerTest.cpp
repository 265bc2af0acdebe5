/*
 * Takes purchases through order, store, receipt and credit with a scripted store and pay server,
 * and breaks the way at each of these points. Buy starts a purchase and its callback adds a line
 * such as "Success 901" to results, while payments counts what was paid, shown, confirmed and
 * delivered. Two rules run through the tests: what is paid is delivered once, to the role that
 * ordered it, and a purchase is answered at most once. The mood and the states of payments have to
 * be set before the Buy or LogIn they are meant for.
 */
#include "client/shop/pay/PayManager.h"
#include "client/shop/pay/Catalogue.h"

#include "client/ui/Countdown.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "engine/Clock.h"
#include "engine/Scene.h"
#include "engine/device/Preferences.h"
#include "engine/files/Files.h"
#include "tests/fixtures/WithStore.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

Shared<GemItemBean> Item(int32_t id, const char* product, double price = 4.99)
{
    return Share(
        GemItemBean{.itemId = id, ._waresId = product, ._name = "Gems", .gem = 60, .price = price, .productId = id});
}

class PayManagerTest : public WithStore {
protected:
    PayManagerTest()
    {
        // The store knows neither 903 nor 904. They differ in that 904 costs nothing.
        server.Answer<GetGemShopReq>(GetGemShopRep::Data{
            .gemItems = {Item(902, "b"), Item(901, "a"), Item(903, "unknown"), Item(904, "unknown", 0)}});
        Load();
    }

    void Load()
    {
        Catalogue::Instance()->RequestProducts();
        // The store answers later than the lobby, and Buy needs the items that are left once it
        // has.
        Wait([] { return Catalogue::MapProductInfo.contains("a"); });
    }

    // Waits for the answer, and gives its name and the item's id.
    std::vector<std::string> results;
    // The answer is tied to the life of the owner. Without one the PayManager itself is used,
    // which outlasts a window. The item must be in the catalogue, or at throws.
    void Buy(int32_t item, Ref<Component> owner = {}, const std::string& way = {})
    {
        PayManager::Instance()->Pay(
            Catalogue::MapGemItemBean.at(item), 1, owner ? owner : Ref<Component>(PayManager::Instance()),
            [this](const PayFinishedEventArgs& event) {
                results.push_back(fmt::format("{} {}", ToText(event.code), event.item->itemId));
            },
            way);
    }
    // The lobby has credited such a purchase.
    void Credit(int32_t item)
    {
        // Looks like the lobby's own message after a purchase, sent without a store or a receipt.
        server.Send(LobbySynPoolRep::Data{._sessionId = "S", .payItemId = item});
        Settle();
    }
    // The client hears a little later than the servers of what has become of a purchase.
    std::string WaitForNotice()
    {
        std::string notice;
        Wait([&] { return !(notice = TakeNotice()).empty(); });
        return notice;
    }

    bool WaitForResults(size_t count)
    {
        // More results than asked for also end the wait, so the tests compare the whole list
        // afterwards where a second answer would be wrong.
        return Wait([&] { return results.size() >= count; });
    }
};

}

TEST_F(PayManagerTest, WhatTheStoreDoesNotSellIsNotOffered)
{
    std::vector<int32_t> offered;
    for (const auto& [id, item] : Catalogue::MapGemItemBean)
        offered.push_back(id);
    // 903 is dropped, for it has a price and the store does not sell it. The map gives the rest by
    // number, although the lobby sent 902 first.
    EXPECT_THAT(offered, ElementsAre(901, 902, 904)) << "the last one is free";
    EXPECT_EQ(Catalogue::PriceText(*Catalogue::MapGemItemBean.at(901)), "EUR 4.99");
}

TEST_F(PayManagerTest, WhatNoStoreAsksIsAskedByTheGame)
{
    // This store asks no question before it takes the money, so the game has to.
    payments.asks = false;
    Buy(901);
    EXPECT_THAT(Text(Scene::Get<PanelConsumeDialog>()->Panel), HasSubstr("Gems: 60\nEUR 4.99"));
    // A refusal ends without a result. That is why one line is expected below after two calls of
    // Buy.
    Refuse();
    Buy(901);
    Agree();
    ASSERT_TRUE(WaitForResults(1));
    EXPECT_THAT(results, ElementsAre("Success 901"));
    EXPECT_EQ(payments.Paid(), 1);
}

TEST_F(PayManagerTest, EachAnswerComesOnceWithItsOwnItem)
{
    // The store reports each purchase twice, and the second report may neither answer nor deliver
    // again.
    payments.mood = Payments::SellsTwice;
    Buy(901);
    Buy(902);
    ASSERT_TRUE(WaitForResults(2));
    Wait([&] { return payments.Confirmed() == 2; });
    EXPECT_EQ(Catalogue::MapGemItemBean.at(901)->buyCount, 1);
    // The lobby's notice comes after the answer as well, and must not make a third result.
    server.Send(LobbySynPoolRep::Data{._sessionId = "S", .payItemId = 901});
    Settle();
    // Two purchases run at once and may end in either order.
    std::ranges::sort(results);
    EXPECT_THAT(results, ElementsAre("Success 901", "Success 902"));
    EXPECT_EQ(payments.Delivered().size(), 2u);
}

TEST_F(PayManagerTest, WhatIsPaidCountsAsBoughtWhileTheLobbyCreditsIt)
{
    // A copy from before the purchase, because the item in the catalogue changes its buyCount. It
    // stands for a list in which the lobby has not yet counted the purchase.
    const GetGemShopRep::Data older{.gemItems = {Share(GemItemBean(*Catalogue::MapGemItemBean.at(901)))}};
    const auto count = [&] {
        // Each call hands over a fresh copy, so that the kept one stays at 0 whatever becomes of
        // the copy.
        Catalogue::Instance()->OnGetGemShopRep({.gemItems = {Share(GemItemBean(*older.gemItems[0]))}});
        return Catalogue::MapGemItemBean.at(901)->buyCount;
    };
    Buy(901);
    ASSERT_TRUE(WaitForResults(1));
    // The list says 0 and the purchase still under way adds 1. After 61 seconds the addition has
    // lapsed and the list counts alone.
    EXPECT_EQ(count(), 1);
    Pass(61);
    EXPECT_EQ(count(), 0) << "the lobby has had its time";
}

// Ways to pay that the player chooses by name have none.
TEST_F(PayManagerTest, WithoutAReceiptTheNoticeEndsAPurchase)
{
    // The store keeps its answer back to the end of the test, so the lobby's notice is the one
    // thing that can finish the purchase.
    payments.isSlow = true;
    Buy(901, {}, "googleplay");
    // The notice may not come before the payment, or there would be nothing for it to end.
    ASSERT_TRUE(Wait([&] { return payments.Paid() == 1; }));
    Credit(901);
    EXPECT_THAT(results, ElementsAre("Success 901"));
}

TEST_F(PayManagerTest, AnOldPurchaseDoesNotTakeThePlaceOfANewOne)
{
    Buy(901);
    ASSERT_TRUE(Wait([&] { return payments.Confirmed() == 1; }));
    // The store now brings up the first purchase again during the second. It has been delivered
    // already and must not be taken for the new one.
    payments.mood = Payments::RepeatsTheFirst;
    Buy(901);
    ASSERT_TRUE(WaitForResults(2));
    EXPECT_THAT(results, ElementsAre("Success 901", "Success 901"));
    EXPECT_EQ(payments.Delivered().size(), 2u);
}

TEST_F(PayManagerTest, APurchaseHasFailedWhenTheStoreHasNothingNew)
{
    // Both rounds do the same, and the text is just for the trace. What differs is the past: in
    // the second round the store has the purchase that succeeded at the end of the first.
    for (const char* shown : {"nothing", "an old purchase"}) {
        SCOPED_TRACE(shown);
        results.clear();
        payments.mood = Payments::HasNothingNew;
        Buy(901);
        ASSERT_TRUE(WaitForResults(1));
        EXPECT_EQ(results[0], "Error_transactionFailed 901");
        EXPECT_NE(TakeNotice(), "");
        payments.mood = Payments::Sells;
        // The failure has left nothing behind that would block the same item.
        Buy(901);
        ASSERT_TRUE(WaitForResults(2));
        EXPECT_EQ(results[1], "Success 901");
    }
}

TEST_F(PayManagerTest, NothingIsPaidForAnOrderThatIsRefused)
{
    // Only an order of state 1 goes on to the store. State -3 has an answer of its own, and 0 and
    // 7 share the general one.
    for (const auto& [state, answer] :
         {std::pair(0, "Error_requestOrder_other"), std::pair(-3, "Error_requestOrder_serverClosed"),
          std::pair(7, "Error_requestOrder_other")}) {
        payments.orderState = state;
        results.clear();
        Buy(901);
        ASSERT_TRUE(WaitForResults(1));
        EXPECT_EQ(results[0], std::string(answer) + " 901");
        EXPECT_NE(TakeNotice(), "");
    }
    payments.orderState = 1;
    payments.mood = Payments::Cancels;
    results.clear();
    Buy(901);
    ASSERT_TRUE(WaitForResults(1));
    EXPECT_EQ(TakeNotice(), "Purchase cancelled.");
    // Covers the three refused orders and the cancelled purchase together.
    EXPECT_EQ(payments.Paid(), 0);
}

TEST_F(PayManagerTest, AfterARefusalTheNextPurchaseGoesThrough)
{
    payments.mood = Payments::Refuses;
    Buy(901);
    ASSERT_TRUE(WaitForResults(1));
    payments.mood = Payments::Sells;
    // Both start without waiting for each other, and 901 is the item that was refused just before.
    // The three results include that refusal.
    Buy(902);
    Buy(901);
    ASSERT_TRUE(WaitForResults(3));
    EXPECT_THAT(results, UnorderedElementsAre("Error_transactionFailed 901", "Success 902", "Success 901"));
}

// A purchase that failed may have been paid for: until it has arrived, the same is not bought once more.
TEST_F(PayManagerTest, WhatWasPaidForAllTheSameIsNotPaidTwice)
{
    payments.receiptState = 500;
    // The store takes the money and reports a failure, and the pay server cannot judge the receipt
    // yet.
    payments.mood = Payments::TakesAndFails;
    Buy(901);
    // The next Buy has to come after the receipt has been shown and not accepted, since the block
    // on the item rests on that open receipt.
    ASSERT_TRUE(Wait([&] { return payments.receiptsShown == 1; }));
    payments.mood = Payments::Sells;
    Buy(901);
    ASSERT_TRUE(WaitForResults(2));
    EXPECT_EQ(results[1], "Error_storingPurchase 901");
    payments.receiptState = 1;
    // A login shows the open receipts again, and this time the pay server takes it.
    LogIn();
    EXPECT_TRUE(Wait([&] { return payments.Confirmed() == 1; }));
    EXPECT_EQ(payments.Paid(), 1);
    EXPECT_EQ(payments.Delivered().size(), 1u);
}

TEST_F(PayManagerTest, ASlowStoreIsStillHeard)
{
    payments.isSlow = true;
    server.Answer<GetGemShopReq>(GetGemShopRep::Data{.gemItems = {Item(905, "new")}});
    Catalogue::Instance()->RequestProducts();
    Settle();
    // 16 seconds are more than the client waits before it goes on without the store, but an answer
    // that comes later must still fill the catalogue.
    Pass(16);
    EXPECT_FALSE(Catalogue::IsReady());
    payments.AnswerAtLast();
    EXPECT_TRUE(Wait([] { return Catalogue::IsReady(); }));
}

TEST_F(PayManagerTest, AStoreThatAnswersTooLateSellsNothing)
{
    // The connection is cut first, so that Buy has to connect to the store again before it can
    // sell.
    payments.onDisconnected.Raise("no connection");
    payments.isSlow = true;
    Buy(902);
    ASSERT_TRUE(Wait([&] { return payments.IsAsked(); }));
    // After 31 seconds the player has been told of the failure. A late connection may not go on to
    // take the money for it.
    Pass(31);
    EXPECT_THAT(results, ElementsAre("Error_android_connectStoreFailure 902"));
    payments.AnswerAtLast();
    Settle();
    EXPECT_EQ(payments.Paid(), 0);
}

TEST_F(PayManagerTest, AClosedWindowLosesNoPurchase)
{
    const Ref<Object> window = Object::Make("window");
    Buy(901, window->Add<Countdown>());
    // The window goes before any answer can come. The purchase still has to be confirmed, but the
    // callback may not run, and a notice tells the player instead.
    window->DestroyNow();
    EXPECT_TRUE(Wait([&] { return payments.Confirmed() == 1; }));
    EXPECT_THAT(results, IsEmpty());
    EXPECT_EQ(WaitForNotice(), "Your purchase has arrived.");
}

TEST_F(PayManagerTest, WhatIsPaidWhileThePayServerIsAwayArrivesLater)
{
    constexpr int NoAnswer = 500;
    payments.receiptState = NoAnswer;
    Buy(901);
    ASSERT_TRUE(WaitForResults(1));
    // The purchase is paid but not validated, so the receipt is kept and the player hears that the
    // money was taken.
    EXPECT_EQ(results[0], "Error_validateFailure_www 901");
    EXPECT_THAT(TakeNotice(), HasSubstr("You have paid."));
    // The store does not sell it twice before it has arrived.
    Buy(901);
    ASSERT_TRUE(WaitForResults(2));
    EXPECT_EQ(results[1], "Error_storingPurchase 901");
    EXPECT_EQ(payments.Paid(), 1);
    // The refused second Buy shows the kept receipt again, without waiting for a login.
    EXPECT_TRUE(Wait([&] { return payments.receiptsShown == 2; })) << "it tries at once";
    // Removes the notice of that attempt, so that the next wait sees the one the login brings.
    TakeNotice();
    LogIn();
    EXPECT_THAT(WaitForNotice(), HasSubstr("You have paid.")) << "it is still away";

    payments.receiptState = 1;
    LogIn();
    EXPECT_TRUE(Wait([&] { return payments.Confirmed() == 1; }));
    EXPECT_EQ(WaitForNotice(), "An earlier purchase has arrived.");
    EXPECT_EQ(payments.Delivered().size(), 1u);
    // The purchase that arrives at last was answered when it failed, so this time there is a
    // notice and no third result.
    EXPECT_EQ(results.size(), 2u) << "each answer comes once";
}

// Clients used to keep it so.
TEST_F(PayManagerTest, AReceiptThatIsLeftAmongThePreferencesIsShownToThePayServer)
{
    payments.mood = Payments::Cancels;
    // Nothing is paid, but the order stays known to the pay server, and the receipt below needs
    // one to belong to.
    Buy(901); // makes the order A1
    ASSERT_TRUE(WaitForResults(1));
    Preferences::SetText("last_purchase_result",
                         R"({"orderId": "A1", "signature": "S", "originalJson": "P0", "productId": "a"})");
    // The next PayManager has to start afresh to find the receipt, so this comes after it has been
    // written. Product "a" is item 901.
    PayManager::Instance()->Owner().DestroyNow();
    LogIn();
    EXPECT_TRUE(Wait([&] { return payments.Delivered().size() == 1; }));
    // Removed once delivered, or each start would show it again.
    EXPECT_FALSE(Preferences::Has("last_purchase_result"));
}

// Nobody knows then whether the receipt is good: it is shown again until the pay server itself answers.
TEST_F(PayManagerTest, AProxyThatAnswersForThePayServerRefusesNothing)
{
    payments.receiptState = Payments::Maintenance;
    Buy(901);
    ASSERT_TRUE(WaitForResults(1));
    // The same answer as when the pay server is away, and not a refusal of the receipt.
    EXPECT_EQ(results[0], "Error_validateFailure_www 901");
}

TEST_F(PayManagerTest, APurchaseThatComesLateIsNotPaidTwiceAndBelongsToTheRoleThatHasPaid)
{
    payments.isSlow = true;
    Buy(901);
    ASSERT_TRUE(Wait([&] { return payments.Paid() == 1; }));
    Pass(61);
    Buy(901);
    // The first purchase has no result even after 61 seconds, and the second ends at once without
    // a wait. A new order for the same item could take the money twice.
    EXPECT_THAT(results, ElementsAre("Error_requestOrder_tooOften 901"));
    // Another role is logged in when the store answers. The delivery still has to go to role 7,
    // which made the order.
    LogIn(Me + 1);
    payments.AnswerAtLast();
    ASSERT_TRUE(Wait([&] { return !payments.Delivered().empty(); }));
    EXPECT_EQ(payments.Delivered()[0].first, "7 901");
}

TEST_F(PayManagerTest, WhatTheStoreForgetsToSayArrivesAtOnce)
{
    payments.mood = Payments::TakesAndFails;
    Buy(901);
    ASSERT_TRUE(WaitForResults(1));
    EXPECT_EQ(results[0], "Error_transactionFailed 901");
    EXPECT_EQ(payments.Paid(), 1);
    // The store has reported a failure, but with the pay server at hand the payment arrives
    // without a login or a second Buy.
    EXPECT_TRUE(Wait([&] { return payments.Confirmed() == 1; }));
    EXPECT_EQ(payments.Delivered().size(), 1u);
}

// The client ends at each step of a purchase, and starts again: what was paid for arrives once, for the role that has
// bought it, and nothing else does.
TEST_F(PayManagerTest, WhereverTheClientEndsAPurchaseArrivesExactlyOnce)
{
    int step = 1;
    for (bool wasEnded = true; wasEnded; step++) {
        SCOPED_TRACE(step);
        const int paidBefore = payments.Paid();
        const auto folder = Files::DataFolder();
        // The name is cut to 20 characters before the step is added, so it cannot grow from round
        // to round.
        const auto next = folder.parent_path() / fmt::format("{}-{}", folder.filename().string().substr(0, 20), step);
        // Keeps the data as it is at the very moment of the end. What the old client still writes
        // afterwards goes to the old folder and is lost, as it would be if the program had
        // stopped.
        payments.ended = [&] { std::filesystem::copy(folder, next, std::filesystem::copy_options::recursive); };
        payments.Begin(step);
        results.clear();
        Buy(901);
        // At the start of a round all that was paid is confirmed, so one more confirmation than
        // that means this purchase came through without an end.
        Wait([&] { return payments.isEnded || payments.Confirmed() > paidBefore; });
        wasEnded = payments.isEnded;
        if (wasEnded) {
            // The old manager has to be gone before its folder is removed and the copy takes its
            // place.
            PayManager::Instance()->Owner().DestroyNow();
            std::filesystem::remove_all(folder);
            Files::SetDataFolder(next);
            // No end is planned for the second start. It logs in as another role, to show that the
            // purchase goes by its order and not by who is there.
            payments.Begin(0);
            LogIn(Me + 1);
            Load();
        }
        // If the client ended before the payment, both counts are still equal and nothing may be
        // delivered.
        EXPECT_TRUE(Wait([&] { return payments.Confirmed() == payments.Paid(); }));
        EXPECT_EQ(payments.Delivered().size(), static_cast<size_t>(payments.Paid()));
        for (const auto& [what, count] : payments.Delivered())
            EXPECT_EQ(what, "7 901");
        // Back to the first role, which buys in the next round.
        LogIn();
    }
    // The loop adds 1 once more after the last round, so 10 means nine rounds: eight that were
    // ended and one that ran through.
    EXPECT_GT(step, 9) << "there are more steps on the way";
}
