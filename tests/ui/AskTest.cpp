#include "client/ui/waiting/Ask.h"

#include "client/ui/waiting/PanelResourceLoading.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/social_mail.h"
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

TEST_F(AskTest, SilenceAndGoneAskersEndTheWait)
{
    asker->AskMails(1);
    Pass(32);
    EXPECT_EQ(asker->answers, (Lines{"failed 1"}));
    EXPECT_EQ(manager->PopupNum(), 1);
    manager->RemoveAllPopPanel();

    asker->AskMails(2);
    asker->Owner().Destroy();
    Settle();
    server.Send(LobbyMailListRes::Data{});
    Settle();
    EXPECT_FALSE(IsWaiting());
}
