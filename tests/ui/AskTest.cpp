/*
 * Sends questions to the test server through Ask, AskToShow and AskQuietly, and checks who gets
 * the reply, what the player is told and whether the waiting cover goes away. A test asks, lets
 * the server send or time pass, and calls Settle before it looks at the result. The fixture fills
 * Session first, because requests carry the role and session id from there.
 */
#include "client/ui/waiting/Ask.h"

#include "client/ui/PlayerState.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/panels/SkeinPanel.h"
#include "client/ui/waiting/PanelResourceLoading.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/social_mail.h"
#include "protocol/messages/ls/battlefield.h"
#include "tests/fixtures/ClientTest.h"

namespace {

// Writes down each outcome under the number it was asked with, so that the tests see both which
// question was answered and in what order.
struct Asker : Component {
    void AskMails(int32_t type)
    {
        Ask<LobbyMailListReq, LobbyMailListRes>(
            this, {.exists = {type}}, [this, type](const auto&) { answers.push_back(std::to_string(type)); },
            [this, type] { answers.push_back("failed " + std::to_string(type)); });
    }
    Lines answers;
};

// A page that asks in each of the ways.
struct Page : SkeinPanel {
    enum Way { Action, ToShow, Quietly };
    void AskBy(Way way)
    {
        if (way == Action) Ask<LobbyMailListReq, LobbyMailListRes>(this, {}, &Page::OnMails);
        if (way == ToShow) AskToShow<LobbyMailListReq, LobbyMailListRes>(this, {}, &Page::OnMails);
        if (way == Quietly) AskQuietly<LobbyMailListReq, LobbyMailListRes>(this, {}, &Page::OnMails);
    }
    // Only the number of deleted mails is kept, which is enough to tell two replies apart.
    void OnMails(const LobbyMailListRes::Data& reply) { shown.push_back(static_cast<int>(reply.deleted.size())); }
    std::vector<int> shown;
};

// Puts itself in place as the current PlayerState and counts the requests for the purse. It lives
// on the stack, so it has to take itself out again before it goes.
struct Purse : PlayerState {
    Purse() { Set(this); }
    ~Purse() override { Set(nullptr); }
    void RequestPurse() override { asked++; }
    int asked = 0;
};

class AskTest : public ClientTest {
protected:
    AskTest()
    {
        Session::EnterBattleData = Share(EnterBattleFromLobbyReq::Data{.roleId = 7});
        Session::SessionId = "S";
        manager->Init();
        manager->HideLoadingBkg();
    }
    ~AskTest() override { Session::SessionId.clear(); }
    bool IsWaiting() const { return manager->GetPanelResourceLoading()->IsShow(); }

    Ref<UIManager> manager = UIManager::Instance();
    Ref<Asker> asker = Object::Make("Asker")->Add<Asker>();
    Ref<Page> page;
};

}

TEST_F(AskTest, EachAskerGetsItsOwnReply)
{
    // Both questions are of one type and the replies carry no number, so they are matched in the
    // order of asking: the first reply goes to 1 and the refusal to 2. The cover stays until both
    // are settled.
    asker->AskMails(1);
    asker->AskMails(2);
    EXPECT_EQ(server.Last<LobbyMailListReq>()->roleId, 7);
    EXPECT_EQ(server.Last<LobbyMailListReq>()->sessionId(), "S");
    server.Send(LobbyMailListRes::Data{});
    Settle();
    EXPECT_EQ(asker->answers, (Lines{"1"}));
    EXPECT_TRUE(IsWaiting());
    server.Send(LobbyRequestRes::Data{.reqType = LobbyMailListReq::PROTOCOL_TYPE, .ret = 5});
    Settle();
    EXPECT_EQ(asker->answers, (Lines{"1", "failed 2"}));
    EXPECT_FALSE(IsWaiting());
    EXPECT_EQ(TakeNotice(), "100005");
    // Unasked, and so nobody's.
    server.Send(LobbyMailListRes::Data{});
    Settle();
    EXPECT_EQ(asker->answers.size(), 2u);
}

// A general result can be what is asked for: it says whether it is done.
TEST_F(AskTest, ARefusalIsNoGrant)
{
    // Here the general result is itself the reply type, so it can't be told from a refusal by its
    // type: ret 5 has to run the failure and ret 0 the success.
    for (const int32_t result : {5, 0}) {
        server.Answer<LobbyMailListReq>(
            LobbyRequestRes::Data{.reqType = LobbyMailListReq::PROTOCOL_TYPE, .ret = result});
        Ask<LobbyMailListReq, LobbyRequestRes>(
            &*asker, {}, [this](const auto&) { asker->answers.push_back("done"); },
            [this] { asker->answers.push_back("refused"); });
        Settle();
    }
    EXPECT_EQ(asker->answers, (Lines{"refused", "done"}));
    TakeNotice();
}

// What is told, and how often the server was asked in the next minutes. Only what shows something is asked again, and
// the purse with it.
TEST_F(AskTest, HoweverAQuestionEndsNothingStaysCovered)
{
    const std::string busy = "Warning  The server is busy. Please try again in a moment.  OK";
    const LobbyMailListRes::Data answer{};
    const LobbyRequestRes::Data refusal{.reqType = LobbyMailListReq::PROTOCOL_TYPE, .ret = 5};
    // The lambdas hold page by reference and run only after the loop has set it. Pass(31) lets the
    // question run out without a reply. After that an Action is not repeated, as it might be done
    // twice, while the two that show something are asked once more, which makes 2.
    const struct {
        Page::Way way;
        std::function<void()> end;
        std::string told;
        int asked, purses;
    } cases[] = {
        {Page::Action, [&] { server.Send(answer); }, "", 1, 0},
        {Page::Action, [&] { server.Send(refusal); }, "100005", 1, 0},
        {Page::Action, [&] { Pass(31); }, busy, 1, 1},
        {Page::Action, [&] { page->Owner().Destroy(); }, "", 1, 1},
        {Page::ToShow, [&] { server.Send(answer); }, "", 1, 0},
        {Page::ToShow, [&] { server.Send(refusal); }, "100005", 1, 0},
        {Page::ToShow, [&] { Pass(31); }, busy, 2, 1},
        {Page::ToShow, [&] { page->Owner().Destroy(); }, "", 1, 1},
        {Page::Quietly, [&] { Pass(31); }, "", 2, 1},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        Purse purse;
        page = Object::Make("Page")->Add<Page>();
        Settle();
        // The server counts through the whole test, so only the difference belongs to this round.
        const int before = server.Count<LobbyMailListReq>();
        page->AskBy(each.way);
        EXPECT_EQ(IsWaiting(), each.way != Page::Quietly);
        each.end();
        Settle();
        EXPECT_FALSE(IsWaiting());
        // A question that ran out is told in a box, a refusal in a notice; told is compared with
        // whichever came.
        const Ref<PanelConsumeDialog> box = Opened<PanelConsumeDialog>();
        EXPECT_EQ(box ? Text(box->Panel) : TakeNotice(), each.told);
        manager->RemoveAllPopPanel();
        Pass(150);
        EXPECT_EQ(server.Count<LobbyMailListReq>() - before, each.asked);
        EXPECT_EQ(purse.asked, each.purses);
        // The repeated question gets no reply either, yet it opens no second box.
        EXPECT_FALSE(Opened<PanelConsumeDialog>());
        // The rounds that destroyed the page leave the reference empty. In the others it has to go
        // now, or it would live on into the next round.
        if (page) page->Owner().DestroyNow();
    }
}

TEST_F(AskTest, OnlyTheNewestQuestionOfAPageCounts)
{
    page = Object::Make("Page")->Add<Page>();
    page->AskBy(Page::ToShow);
    page->AskBy(Page::ToShow);
    // This answers the older question, whose reply is dropped. The next one holds one deleted
    // mail, so the single 1 in shown can only come from the newer question.
    server.Send(LobbyMailListRes::Data{});
    Settle();
    EXPECT_EQ(page->shown, std::vector<int>{});
    server.Send(LobbyMailListRes::Data{.deleted = {7}});
    Settle();
    EXPECT_EQ(page->shown, std::vector<int>{1});
}

TEST_F(AskTest, ABattleThatIsLeftHoldsNothing)
{
    Ask<QuitBattlefieldReq, QuitBattlefieldRes>(&*asker, {}, [](const auto&) {});
    Settle();
    EXPECT_TRUE(IsWaiting());
    // No reply can come once the connection is closed, so closing it has to end the question.
    SocketWorker::Instance()->DisconnectBattleField();
    Settle();
    EXPECT_FALSE(IsWaiting());
}
