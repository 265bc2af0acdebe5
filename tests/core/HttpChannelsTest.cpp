#include "tests/core/NetworkTest.h"

#include "client/core/GameSwitches.h"
#include "engine/assets/Download.h"
#include "protocol/codec/Frame.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/login.h"

using namespace standin;
using testing::HasSubstr;
using testing::UnorderedElementsAre;

namespace {

class HttpChannelsTest : public NetworkTest {
protected:
    // The lobby at a server that does as it is told.
    std::unique_ptr<HttpServer> Lobby(HttpServer::Handler handler)
    {
        auto server = std::make_unique<HttpServer>(thread, std::move(handler));
        SocketWorker::_ServerIP = "127.0.0.1";
        SocketWorker::_ServerPort = server->Port();
        return server;
    }
};

}

TEST_F(HttpChannelsTest, AsksTheLobbyInTheNameOfTheRole)
{
    std::string query;
    int32_t check = 0;
    Answers answers;
    answers.On<DataURLReq>([&](const auto& request, Peer& client) {
        check = request.encryptHashCode - qvio::GetHashCode(request);
        client.Send<DataURLRep>({._urlPrefix = "http://" + request._clientVersion});
    });
    const auto frames = HttpServer::Frames(answers);
    const auto server = Lobby([&](const HttpRequest& request) {
        query = request.query;
        return frames(request);
    });
    const auto replies = Ear<DataURLRep>::Make();

    SocketWorker::Instance()->ConnectLobby("71");
    SocketWorker::Instance()->SendHttpProtocol<DataURLReq>({._clientVersion = "2.5"});
    ASSERT_TRUE(Wait([&] { return !replies->heard.empty(); }));
    EXPECT_EQ(replies->heard[0]->_urlPrefix, "http://2.5");
    EXPECT_EQ(query, "roleid=71");
    EXPECT_EQ(check, 5);
}

// For networks that let no echoes through.
TEST_F(HttpChannelsTest, MeasuresTheWayByThePollWhenToldSo)
{
    Answers answers;
    answers.On<LobbySynPoolReq>([](const auto&, Peer& client) { client.Send<LobbySynPoolRep>({}); });
    const auto server = Lobby(HttpServer::Frames(answers));
    const auto replies = Ear<LobbySynPoolRep>::Make();
    const auto network = SocketWorker::Instance();
    network->ConnectLobbySync("127.0.0.1", server->Port(), "1");
    for (const bool told : {false, true}) {
        GameSwitches::Set(told ? R"({"NoPing": true})" : "{}");
        network->SendHttpSync<LobbySynPoolReq>({});
        Clock::Pass(0.12);
        ASSERT_TRUE(Wait([&] { return replies->heard.size() == (told ? 2 : 1); }));
        EXPECT_EQ(network->Ping(), told ? 120 : 0);
    }
    GameSwitches::Set("{}");
}

TEST_F(HttpChannelsTest, HasFourRequestsUnderWay)
{
    std::atomic<int> asked = 0;
    const auto server = Lobby([&](const HttpRequest& request) -> std::optional<HttpReply> {
        if (request.path == "/last") return HttpReply{};
        asked++;
        return std::nullopt;
    });
    for (int i = 0; i < 6; i++)
        SocketWorker::Instance()->SendHttpProtocol<DataURLReq>({});
    EXPECT_TRUE(Wait([&] { return asked == 4; }));
    // Another that is asked later, and answered, shows that no fifth one was on its way.
    const auto last = Download::Get(fmt::format("http://127.0.0.1:{}/last", server->Port()), {.urgent = true});
    EXPECT_TRUE(Wait([&] { return last->IsDone(); }));
    EXPECT_EQ(asked, 4);
}

// He has been told by then that it failed, and may have asked again.
TEST_F(HttpChannelsTest, WhoeverNoLongerWaitsIsNotAskedFor)
{
    const auto network = SocketWorker::Instance();
    auto silent = Lobby([](const HttpRequest&) { return std::nullopt; });
    network->ConnectLobby();
    for (int i = 0; i < 4; i++)
        network->SendHttpProtocol<AllMapVersionReq>({});
    Answers answers;
    answers.On<DataURLReq>(
        [](const auto& request, Peer& client) { client.Send<DataURLRep>({._urlPrefix = request._clientVersion}); });
    const auto server = Lobby(HttpServer::Frames(answers));
    network->ConnectLobby();
    const auto replies = Ear<DataURLRep>::Make();
    for (const char* name : {"late", "again"}) {
        network->Ask<DataURLReq>({._clientVersion = name}, NetChannelType::Lobby, DataURLRep::PROTOCOL_TYPE,
                                 [](const qvio::Body&) {});
        Clock::Pass(20);
        Frame(0);
    }
    silent.reset();
    ASSERT_TRUE(Wait([&] { return !replies->heard.empty(); }));
    EXPECT_EQ(replies->heard[0]->_urlPrefix, "again");
    TakeFailures();
}

TEST_F(HttpChannelsTest, DropsTheRepliesForARoleThatHasEnded)
{
    Answers answers;
    answers.On<DataURLReq>(
        [](const auto& request, Peer& client) { client.Send<DataURLRep>({._urlPrefix = request._clientVersion}); });
    const auto server = Lobby(HttpServer::Frames(answers));
    const auto replies = Ear<DataURLRep>::Make();
    Lines answered;
    const auto ask = [&](const std::string& role) {
        SocketWorker::Instance()->Ask<DataURLReq>(
            {._clientVersion = role}, NetChannelType::Lobby, DataURLRep::PROTOCOL_TYPE,
            [&answered, role](const qvio::Body& answer) { answered.push_back(answer ? role : ""); });
    };
    ask("old");
    SocketWorker::Instance()->DisConnectAll();
    ask("new");
    ASSERT_TRUE(Wait([&] { return !replies->heard.empty(); }));
    Clock::Pass(60);
    Frame(0);
    ASSERT_EQ(replies->heard.size(), 1u);
    EXPECT_EQ(replies->heard[0]->_urlPrefix, "new");
    EXPECT_THAT(answered, ElementsAre("", "new"));
}

TEST_F(HttpChannelsTest, TellsWhatIsWrongWithAReply)
{
    const std::string good = qvio::ToFrame(DataURLRep::PROTOCOL_TYPE, qvio::ToBytes(DataURLRep::Data{}).View());
    const std::tuple<HttpReply, const char*> cases[] = {
        {{.status = 500, .body = good}, "Lobby [DataURLReq] Http error response: "},
        {{.body = ""}, "Bad size"},
        {{.body = good.substr(0, 8)}, "Bad size"},
        {{.body = good + "x"}, "Bad size"},
        {{.body = good.substr(0, good.size() - 1)}, "Bad size"},
        {{.body = qvio::ToFrame(77, qvio::Octets(qvio::ByteView{{1, 2, 3, 4}}).View())},
         "Can't found protocol of id 77"},
    };
    const auto replies = Ear<DataURLRep>::Make();
    for (const auto& [reply, message] : cases) {
        const auto server = Lobby([&reply = reply](const HttpRequest&) { return reply; });
        SocketWorker::Instance()->ConnectLobby();
        SocketWorker::Instance()->SendHttpProtocol<DataURLReq>({});
        Lines told;
        EXPECT_TRUE(Wait([&] { return !(told = TakeFailures()).empty(); }));
        EXPECT_THAT(told, ElementsAre(HasSubstr(message)));
    }
    EXPECT_THAT(replies->heard, IsEmpty());
}

TEST_F(HttpChannelsTest, ALostRequestEndsItsOwnQuestionOnly)
{
    Answers answers;
    answers.On<DataURLReq>([](const auto&, Peer& client) { client.Send<DataURLRep>({}); });
    const auto server = Lobby(HttpServer::Frames(answers));
    Lines ended;
    const auto ask = [&](NetChannelType channel) {
        SocketWorker::Instance()->Ask<DataURLReq>(
            {}, channel, DataURLRep::PROTOCOL_TYPE,
            [&](const qvio::Body& answer) { ended.push_back(answer ? "answered" : "lost"); });
    };
    SocketWorker::Instance()->ConnectLobby();
    ask(NetChannelType::Lobby);
    ask(NetChannelType::Chat); // has no address
    EXPECT_TRUE(Wait([&] { return ended.size() == 2; }));
    EXPECT_THAT(ended, UnorderedElementsAre("lost", "answered"));
    TakeFailures();
}

TEST_F(HttpChannelsTest, ABrokenReplyIsNoAnswer)
{
    const auto server = Lobby([](const HttpRequest&) {
        const qvio::Octets broken(qvio::ByteView{{40, 1, 1, 1, 40, 1}});
        return HttpReply{.body = qvio::ToFrame(AllMapVersionRep::PROTOCOL_TYPE, broken.View())};
    });
    SocketWorker::Instance()->ConnectLobby();
    Lines ended;
    SocketWorker::Instance()->Ask<AllMapVersionReq>(
        {}, NetChannelType::Lobby, AllMapVersionRep::PROTOCOL_TYPE,
        [&](const qvio::Body& answer) { ended.push_back(answer ? "answered" : "lost"); });
    EXPECT_TRUE(Wait([&] { return !ended.empty(); }));
    EXPECT_THAT(ended, ElementsAre("lost"));
    TakeFailures();
}

TEST_F(HttpChannelsTest, GivesAReplyToWhoeverAskedForIt)
{
    Answers answers;
    answers.On<AllMapVersionReq>([](const auto&, Peer& client) { client.Send<AllMapVersionRep>({}); });
    const auto asker = Ear<AllMapVersionRep>::Make();
    struct Runner : Component {
        using Component::StartRoutine;
    };
    const auto runner = Object::Make("Runner")->Add<Runner>();
    Lines replies;
    const auto keep = [&](const qvio::Body& reply, const std::string& error) {
        replies.push_back(reply.As<AllMapVersionRep>() ? "good" : error);
    };

    auto server = Lobby(HttpServer::Frames(answers));
    runner->StartRoutine(SocketWorker::SendWWWProtocol<AllMapVersionReq>({}, NetChannelType::Lobby, keep));
    EXPECT_TRUE(Wait([&] { return replies.size() == 1; }));
    server = Lobby([](const HttpRequest&) { return HttpReply{.body = "?"}; });
    runner->StartRoutine(SocketWorker::SendWWWProtocol<AllMapVersionReq>({}, NetChannelType::Lobby, keep));
    EXPECT_TRUE(Wait([&] { return replies.size() == 2; }));
    EXPECT_THAT(replies, ElementsAre("good", "Bad receive size when sending 1310829"));
    EXPECT_THAT(asker->heard, IsEmpty());
    TakeFailures();
}
