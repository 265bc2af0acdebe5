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
    enum Way { Action, First, ToShow, Quietly };
    void AskBy(Way way)
    {
        if (way == Action) return Ask<LobbyMailListReq, LobbyMailListRes>(this, {}, ForWhoListens());
        if (way == First) return AskFirst<LobbyMailListReq, LobbyMailListRes>(this, {}, ForWhoListens());
        AskToShow<LobbyMailListReq, LobbyMailListRes>(this, {}, ForWhoListens(), {},
                                                      way == ToShow ? Asking::Data : Asking::Quietly);
    }
};

struct Purse : PlayerState {
    Purse() { Set(this); }
    ~Purse() override { Set(nullptr); }
    void RequestPurse(std::function<void()> answered) override
    {
        asked++;
        if (isAnswered && answered) answered();
    }
    bool isAnswered = false;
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

// What is told, and how often the server was asked once it answers again. Only what shows something is asked again.
TEST_F(AskTest, HoweverAQuestionEndsNothingStaysCovered)
{
    const std::string unknown = "Warning  The server did not answer, so we do not know whether that was done. What you "
                                "see will be brought up to date.  OK";
    const std::string busy = "Warning  The server is busy. Please try again in a moment.  OK";
    const LobbyMailListRes::Data answer{};
    const LobbyRequestRes::Data refusal{.reqType = LobbyMailListReq::PROTOCOL_TYPE, .ret = 5};
    const struct {
        Page::Way way;
        std::function<void()> end;
        std::string told;
        int asked;
    } cases[] = {
        {Page::Action, [&] { server.Send(answer); }, "", 1},
        {Page::Action, [&] { server.Send(refusal); }, "100005", 1},
        {Page::Action, [&] { Pass(31); }, unknown, 1},
        {Page::Action, [&] { Pass(31), server.Send(answer); }, unknown, 1},
        {Page::Action, [&] { page->Owner().Destroy(), server.Send(answer); }, "", 1},
        {Page::Action, [&] { page->Owner().Destroy(), Pass(31); }, "", 1},
        {Page::ToShow, [&] { server.Send(answer); }, "", 1},
        {Page::ToShow, [&] { server.Send(refusal); }, "100005", 1},
        {Page::ToShow, [&] { Pass(31); }, busy, 2},
        {Page::ToShow, [&] { page->Owner().Destroy(), Pass(31); }, "", 1},
        {Page::Quietly, [&] { Pass(31); }, "", 2},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        Purse purse;
        page = Object::Make("Page")->Add<Page>();
        Settle();
        const int before = server.Count<LobbyMailListReq>();
        page->AskBy(each.way);
        EXPECT_EQ(IsWaiting(), each.way != Page::Quietly);
        each.end();
        Settle();
        EXPECT_FALSE(IsWaiting());
        const Ref<PanelConsumeDialog> box = Opened<PanelConsumeDialog>();
        EXPECT_EQ(box ? Text(box->Panel) : TakeNotice(), each.told);
        purse.isAnswered = true;
        Pass(6);
        EXPECT_EQ(server.Count<LobbyMailListReq>() - before, each.asked);
        server.Send(answer);
        manager->RemoveAllPopPanel();
        if (page) page->Owner().DestroyNow();
    }
}

// On a slow line the back key leaves what still loads. What he has done is still told.
TEST_F(AskTest, NobodyWaitsForWhatIsShownNoMore)
{
    const struct {
        Page::Way way;
        std::function<void()> leave;
        bool waits;
    } cases[] = {{Page::ToShow, [] {}, true},
                 {Page::ToShow, [&] { page->Owner().Destroy(); }, false},
                 {Page::ToShow, [&] { page->Owner().SetActive(false); }, false},
                 {Page::Action, [&] { page->Owner().Destroy(); }, true}};
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        page = Object::Make("Page", {}, false)->Add<Page>();
        page->AskBy(each.way);
        Settle();
        EXPECT_TRUE(IsWaiting()) << "some ask before they are shown";
        page->Owner().SetActive(true);
        Settle();
        each.leave();
        Settle();
        EXPECT_EQ(IsWaiting(), each.waits);
        server.Send(LobbyMailListRes::Data{});
        Settle();
    }
}

// Whoever reads what he has received goes on, while the page behind comes anew on a slow line. He taps nothing there
// before it has come, and answers nothing that may be about it.
TEST_F(AskTest, WhatLoadsBehindNewsCoversNothing)
{
    page = Object::Make("Page")->Add<Page>();
    page->Owner().Add<ui::Host>();
    Settle();
    const struct {
        Page::Way way;
        const char* second;
        bool waits;
    } cases[] = {{Page::ToShow, "", false}, {Page::ToShow, "Cancel", true}, {Page::First, "", true}};
    for (const auto& [way, second, waits] : cases) {
        SCOPED_TRACE(second);
        page->AskBy(way);
        EXPECT_TRUE(IsWaiting());
        const auto box = manager->OpenMessageBox("Received", "100", "OK", second, {});
        Settle();
        EXPECT_EQ(IsWaiting(), waits);
        box->Owner().Destroy();
        Settle();
        EXPECT_TRUE(IsWaiting());
        server.Send(LobbyMailListRes::Data{});
        Settle();
        EXPECT_FALSE(IsWaiting());
    }
}

// The back key closes a window also while a purchase is under way.
TEST_F(AskTest, WhoeverHasLeftSeesWhatHeHasPaidAndWhatHasComeOfIt)
{
    const auto below = Object::Make("Below")->Add<Page>();
    below->AskBy(Page::Quietly);
    server.Send(LobbyMailListRes::Data{});
    Settle();
    for (const bool hasLeft : {false, true}) {
        Purse purse;
        page = Object::Make("Page")->Add<Page>();
        page->AskBy(Page::Action);
        if (hasLeft) page->Owner().DestroyNow();
        EXPECT_EQ(purse.asked, 0);
        const int asked = server.Count<LobbyMailListReq>();
        server.Send(LobbyMailListRes::Data{});
        Settle();
        EXPECT_EQ(purse.asked, hasLeft);
        EXPECT_EQ(server.Count<LobbyMailListReq>() - asked, hasLeft);
    }
}

TEST_F(AskTest, WhatFailsEachTimeIsAskedForAgainWithPauses)
{
    Purse purse;
    purse.isAnswered = true;
    page = Object::Make("Page")->Add<Page>();
    page->AskBy(Page::ToShow);
    for (int i = 0; i < 90; i++) {
        SocketWorker::Instance()->GetQuestions().EndAll(NetChannelType::Lobby);
        Pass(0.1);
    }
    EXPECT_EQ(server.Count<LobbyMailListReq>(), 3);
}

TEST_F(AskTest, ABattleThatIsLeftHoldsNothing)
{
    Ask<QuitBattlefieldReq, QuitBattlefieldRes>(&*asker, {}, [](const auto&) {});
    Settle();
    EXPECT_TRUE(IsWaiting());
    SocketWorker::Instance()->DisconnectBattleField();
    Settle();
    EXPECT_FALSE(IsWaiting());
}
