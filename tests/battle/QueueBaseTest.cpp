/*
 * Runs the shared queue logic through a minimal panel that records what the base class asks of it.
 * A state set from outside gives the entries and the time already spent; from there the panel
 * counts down by itself and asks for a new queue when the entry in work is due. Finishing at once
 * and cancelling both go through a dialog at times, and the queue may change while it is open, so
 * the tests swap the state before the player confirms.
 */
#include "client/battle/queues/QueueBase.h"

#include "client/battle/queues/PanelQueueBaseItem.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/PanelConsumeCrystalDialog.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "protocol/messages/ls/quick.h"
#include "tests/fixtures/ClientTest.h"
#include "tests/fixtures/Content.h"
#include "tools/folders/Folders.h"

// Supplies the two requests a real panel has to implement. It only notes them, so a test can tell
// how often the queue was asked for and which indexes were to be cancelled.
class PanelFactory : public QueueBase {
public:
    int requests = 0;
    std::vector<int32_t> cancelled;

protected:
    void RequestQueue() override { requests++; }
    void RequestCancel(const QueueItemData& entry) override { cancelled.push_back(entry.index); }
};
PANEL(PanelFactory, nodes(QueueList, CountValueLabel, TotalTimeValueLabel, WorkingLoader), clicks(OnAllQuickBtnClick),
      controllers(MoreIcon_State, WorkState_Change, Queue_IsShow));

class QueueBaseTest : public ClientTest {
protected:
    QueueBaseTest()
    {
        Content::Add(InSource("tests/fixtures/content"));
        // This price is always for index 2. A test that asks for a single price therefore has to
        // tap the third entry, or offer and entry would not match.
        server.Answer<QuickQueueSingleDiamondReq>(
            QuickQueueSingleDiamondRes::Data{.index = 2, .qucickFunction = {.type = 6}, .diamond = 7});
        server.Answer<QuickQueueAllDiamondReq>(
            QuickQueueAllDiamondRes::Data{.qucickFunction = {.type = 6}, .diamond = 20});
        server.Answer<QuickQueueSingleReq>(QuickQueueSingleRes::Data{});
        server.Answer<QuickQueueAllReq>(QuickQueueAllRes::Data{});
    }

    // Each entry takes 100 seconds.
    static QueueBase::State Queue(const std::vector<int32_t>& products, float passTime)
    {
        QueueBase::State state{.passTime = passTime, .totalTime = 100.f * products.size() - passTime};
        const char* icons[] = {"tank", "artillery", "truck", "fighter"};
        for (int32_t id : products)
            state.entries.push_back({.index = static_cast<int32_t>(state.entries.size()),
                                     .id = id,
                                     .name = "No. " + std::to_string(id),
                                     .iconName = icons[id % 4],
                                     .costTime = 100,
                                     .quickType = QuickType::Armament});
        return state;
    }
    // The entry in work is drawn in a loader of its own, apart from QueueList.
    std::string Working(const Ref<PanelFactory>& panel) const { return Text(panel->WorkingLoader); }
};

TEST_F(QueueBaseTest, TimeRunsBetweenTwoAnswers)
{
    const auto panel = Open<PanelFactory>(Queue({1, 2, 3}, 40));
    EXPECT_EQ(Text(panel->CountValueLabel), "3/10");
    EXPECT_EQ(Text(panel->TotalTimeValueLabel), "4M20S");
    EXPECT_EQ(Working(panel), "In production  1M");
    Picture("queue.png");
    // 60 seconds were left, so 59 later there is 1 and no reason yet to ask the server.
    Pass(59);
    EXPECT_EQ(Working(panel), "In production  1S");
    EXPECT_EQ(panel->requests, 0);
    // This goes one second beyond the end: the display stops at zero instead of going negative,
    // and the queue is asked for exactly once.
    Pass(2);
    EXPECT_EQ(Working(panel), "In production  0S");
    EXPECT_EQ(panel->requests, 1);

    // The server is a little behind: nothing begins anew.
    panel->SetData(Queue({1, 2, 3}, 100));
    Pass(5);
    EXPECT_EQ(Working(panel), "In production  0S");
    // One second was spent at the answer and nine pass here, which leaves 90 of the 100.
    panel->SetData(Queue({2, 3}, 1));
    Pass(9);
    EXPECT_EQ(Working(panel), "In production  1M30S");

    QueueBase::State cutOff = Queue({2, 3}, 10);
    // Without a connection the clock stands still: 200 - 10 = 190 seconds remain, however long one
    // waits.
    cutOff.connected = false;
    panel->SetData(cutOff);
    Pass(200);
    EXPECT_EQ(Text(panel->TotalTimeValueLabel), "3M10S");
    panel->SetData(Queue({}, 0));
    Settle();
    EXPECT_EQ(Working(panel), "Nothing in work");
    EXPECT_EQ(panel->requests, 1);
}

// Between the price and the player's word the queue goes on.
TEST_F(QueueBaseTest, ThePlayerPaysForWhatWasOffered)
{
    // now is the queue at the moment of the confirmation, and paidIndex is where No. 3 stands by
    // then. It is -1 if No. 3 has already left the queue, and then nothing may be paid.
    const struct {
        std::vector<int32_t> now;
        int32_t paidIndex;
    } cases[] = {{{1, 2, 3, 4}, 2}, {{2, 3, 4}, 1}, {{3, 4}, 0}, {{4}, -1}, {{}, -1}};
    for (const auto& each : cases) {
        const auto panel = Open<PanelFactory>(Queue({1, 2, 3, 4}, 0));
        Click(panel->QueueList->GetChild(1).As<ui::Container>()->GetChildOf<ui::Container>());
        // The distance from the start of the array is the number of the round, so this demands one
        // price query per round.
        ASSERT_EQ(server.Count<QuickQueueSingleDiamondReq>(), &each - cases + 1);
        EXPECT_EQ(server.Last<QuickQueueSingleDiamondReq>()->index, 2);
        const auto offer = Opened<PanelConsumeCrystalDialog>();
        EXPECT_EQ(Text(offer->GContentText), "Finish No. 3 at once?");
        // The last request may stem from an earlier round. Only the count shows whether this
        // confirmation sent one.
        const int paid = server.Count<QuickQueueSingleReq>();
        panel->SetData(Queue(each.now, 0));
        Click(offer, "OnConfirmClick");
        if (each.paidIndex >= 0) {
            EXPECT_EQ(server.Last<QuickQueueSingleReq>()->index, each.paidIndex);
            EXPECT_EQ(server.Last<QuickQueueSingleReq>()->id, 3);
        }
        EXPECT_EQ(server.Count<QuickQueueSingleReq>(), paid + (each.paidIndex >= 0));
        server.Send(QuickQueueSingleRes::Data{}, NetChannelType::Battle);
        // Clears the dialogs away, so that the next round finds its own offer.
        UIManager::Instance()->RemoveAllPopPanel();
    }
}

TEST_F(QueueBaseTest, TheWholeQueueCanBePaidFor)
{
    const auto panel = Open<PanelFactory>(Queue({1, 2, 3}, 0));
    Click(panel, "OnAllQuickBtnClick");
    // The queue has moved on and even gained an entry, but the offer was for the whole queue and
    // still holds. No entry has run out here, so the one request for the queue comes from the
    // payment.
    panel->SetData(Queue({2, 4}, 0));
    Click(Opened<PanelConsumeCrystalDialog>(), "OnConfirmClick");
    EXPECT_TRUE(server.Last<QuickQueueAllReq>());
    EXPECT_EQ(panel->requests, 1);

    // In the teaching battle the dialog opens at once with "Free", and the server is not asked for
    // a price.
    Session::IsTeachBattle = true;
    const int prices = server.Count<QuickQueueAllDiamondReq>();
    Click(panel, "OnAllQuickBtnClick");
    EXPECT_EQ(Text(Opened<PanelConsumeCrystalDialog>()->GCostText), "Free");
    EXPECT_EQ(server.Count<QuickQueueAllDiamondReq>(), prices);
}

TEST_F(QueueBaseTest, WhatIsInWorkIsCancelledOnlyWhenThePlayerIsSure)
{
    const auto panel = Open<PanelFactory>(Queue({1, 2}, 0));
    const auto cancel = [&](const Ref<ui::Container>& entry) { Click(entry->GetChildOf<ui::Button>()); };
    cancel(panel->QueueList->GetChild(0).As<ui::Container>());
    // A waiting entry is cancelled without a question. The tap on its button must not also count
    // as a tap on the entry, which would ask for the price of finishing it.
    EXPECT_EQ(panel->cancelled, std::vector{1});
    EXPECT_EQ(server.Count<QuickQueueSingleDiamondReq>(), 0);

    cancel(panel->WorkingLoader->GetComponent());
    Agree();
    EXPECT_EQ(panel->cancelled, (std::vector{1, 0}));
    cancel(panel->WorkingLoader->GetComponent());
    // No. 1 is finished while the question is open, and index 0 now belongs to No. 2. Agreeing
    // must not cancel that one.
    panel->SetData(Queue({2}, 0));
    Agree();
    EXPECT_EQ(panel->cancelled.size(), 2u) << "it is ready meanwhile";
}

TEST_F(QueueBaseTest, Durations)
{
    // Parts that are zero are left out, unless nothing else remains: 3725 is 3600 + 120 + 5, but
    // 60 is just 1M. Negative durations give an empty text.
    const std::pair<int32_t, const char*> cases[] = {{0, "0S"},        {59, "59S"},        {60, "1M"},
                                                     {3725, "1H2M5S"}, {86400, "1D"},      {86399, "23H59M59S"},
                                                     {-5, ""},         {90061, "1D1H1M1S"}};
    for (const auto& [seconds, text] : cases)
        EXPECT_EQ(QueueBase::GetDurationStr(seconds), text);
}
