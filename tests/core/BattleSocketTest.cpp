/*
 * Drives SocketWorker against local TCP servers through its battle, kick and single-message
 * connections: messages both ways, failed attempts, lost connections and closing. The servers work
 * on the fixture's ServerThread, so the tests touch peers through thread.Run, and Wait repeats a
 * condition until it holds or time runs out. Ears collect the messages that reach the client;
 * boxes and TakeFailures show what became of errors.
 */
#include "tests/core/NetworkTest.h"

#include "protocol/messages/gate/gate.h"
#include "protocol/messages/ls/login.h"
#include "protocol/messages/ls/role.h"

using namespace standin;
using testing::HasSubstr;

namespace {

class BattleSocket : public NetworkTest {
protected:
    // True once both ends know of the connection.
    bool WaitForConnection(const std::shared_ptr<Peer>& client)
    {
        // The peer is stored by the server's thread, so it is looked at there too. It is taken by
        // reference because it is usually still null when the wait begins. Without this half of
        // the condition a test could use a null peer, since the client may know of the connection
        // first.
        return Wait([&] {
            bool accepted = false;
            thread.Run([&] { accepted = client != nullptr; });
            return accepted && SocketWorker::Instance()->BattleConnected();
        });
    }
};

Answers Battle()
{
    Answers answers;
    // Sends the battle's id back as the return code, so that each reply can be matched to its
    // request.
    answers.On<EnterBattleFromLobbyReq>(
        [](const auto& request, Peer& client) { client.Send<EnterBattleFromLobbyRep>({.retCode = request.battleId}); });
    return answers;
}

// A port where nobody listens.
std::string DeadAddress(ServerThread& thread)
{
    // The server lives only until its address has been taken; after that its port is closed again.
    return TcpServer(thread, {}).Address();
}

}

TEST_F(BattleSocket, CarriesMessagesBothWays)
{
    TcpServer server(thread, Battle(), [](const auto& client) { client->template Send<Challenge>({.version = 3}); });
    const auto challenges = Ear<Challenge>::Make();
    const auto replies = Ear<EnterBattleFromLobbyRep>::Make();
    const auto network = SocketWorker::Instance();

    network->ConnectBattleField(server.Address());
    ASSERT_TRUE(Wait([&] { return !challenges->heard.empty(); }));
    EXPECT_TRUE(network->BattleConnected());
    // The names alone come to 100,000 letters, so the stream is likely to be read in several
    // pieces that have to be joined. The replies must come complete and in the order of the
    // requests.
    for (int i = 1; i <= 20; i++)
        network->SendProtocol<EnterBattleFromLobbyReq>({._userName = std::string(5000, 'x'), .battleId = i});
    ASSERT_TRUE(Wait([&] { return replies->heard.size() == 20; }));
    for (int i = 1; i <= 20; i++)
        EXPECT_EQ(replies->heard[i - 1]->retCode, i);
}

// Also whoever only watches.
TEST_F(BattleSocket, TellsThePlayerWhenItIsLost)
{
    std::shared_ptr<Peer> client;
    TcpServer server(thread, {}, [&](const auto& peer) { client = peer; });
    const auto network = SocketWorker::Instance();
    network->ConnectBattleField(server.Address());
    ASSERT_TRUE(WaitForConnection(client));

    // The server's side closes, so the client learns of it only through its pending receive.
    thread.Run([&] { client->Close(); });
    ASSERT_TRUE(Wait([&] { return !boxes.empty(); }));
    EXPECT_THAT(TakeFailures(), ElementsAre(HasSubstr("Battle [] ReceiveCallback error, ")));
    EXPECT_THAT(boxes, ElementsAre("ConnectError_NoConnection"));
}

TEST_F(BattleSocket, ForgetsAnAttemptThatFailed)
{
    TcpServer server(thread, Battle());
    const auto network = SocketWorker::Instance();
    network->ConnectBattleField(DeadAddress(thread));
    ASSERT_TRUE(Wait([&] { return !boxes.empty(); }));
    EXPECT_THAT(TakeFailures(), ElementsAre(HasSubstr("ConnectCallback error, ")));

    // A failed attempt must not count as one still under way, or this second one would never
    // connect.
    network->ConnectBattleField(server.Address());
    EXPECT_TRUE(Wait([&] { return network->BattleConnected(); }));
}

TEST_F(BattleSocket, IsQuietOnceTheClientHasClosedIt)
{
    std::shared_ptr<Peer> client;
    TcpServer server(thread, {}, [&](const auto& peer) { client = peer; });
    const auto challenges = Ear<Challenge>::Make();
    const auto network = SocketWorker::Instance();
    network->ConnectBattleField(server.Address());
    ASSERT_TRUE(WaitForConnection(client));
    network->DisconnectBattleField();
    EXPECT_FALSE(network->BattleConnected());
    // Clears client before the old peer sends. Otherwise the next WaitForConnection would be
    // content with the old peer, and "new" would go out on the closed connection.
    thread.Run([&] { std::exchange(client, nullptr)->Send<Challenge>({._nonce = "late"}); });
    network->ConnectBattleField(server.Address());
    ASSERT_TRUE(WaitForConnection(client));
    thread.Run([&] { client->Send<Challenge>({._nonce = "new"}); });
    ASSERT_TRUE(Wait([&] { return !challenges->heard.empty(); }));
    // "late" was sent first, so it would probably be heard first if the old connection still
    // delivered.
    EXPECT_EQ(challenges->heard[0]->_nonce, "new");
}

// He would log in twice.
TEST_F(BattleSocket, WhoeverEntersABattleIsGreetedThereOnce)
{
    // Peers are kept in the order they connect: the kick connection is 0, the battle 1.
    std::vector<std::shared_ptr<Peer>> clients;
    TcpServer server(thread, {}, [&](const auto& peer) { clients.push_back(peer); });
    const auto challenges = Ear<Challenge>::Make();
    const auto network = SocketWorker::Instance();
    network->ConnectKick(server.Address());
    ASSERT_TRUE(Wait([&] { return network->KickConnected(); }));
    network->ConnectBattleField(server.Address());
    // Turning to the battle gives up the kick connection at once, before the new one stands.
    EXPECT_FALSE(network->KickConnected());
    ASSERT_TRUE(Wait([&] {
        size_t accepted = 0;
        thread.Run([&] { accepted = clients.size(); });
        return accepted == 2 && network->BattleConnected();
    }));
    // The kick message goes out ahead of the other, so a kick connection that still listened would
    // likely be heard first.
    thread.Run([&] { clients[0]->Send<Challenge>({._nonce = "kick"}); });
    thread.Run([&] { clients[1]->Send<Challenge>({._nonce = "battle"}); });
    ASSERT_TRUE(Wait([&] { return !challenges->heard.empty(); }));
    EXPECT_EQ(challenges->heard[0]->_nonce, "battle");
}

// The server's greeting lies unread when the client closes: that must not take the message back.
TEST_F(BattleSocket, DeliversASingleMessageAndCloses)
{
    // Adds up battle ids on the server's thread. Ten messages with id 1 give 10, so both a lost
    // and a doubled message would show.
    std::atomic<int> received = 0;
    Answers answers;
    answers.On<EnterBattleFromLobbyReq>([&](const auto& request, Peer&) { received += request.battleId; });
    // Closing a TCP socket with unread data resets the connection, and a reset can discard data
    // the server hasn't read yet. The 20,000 letters make such unread data likely.
    TcpServer server(thread, answers,
                     [](const auto& client) { client->template Send<Challenge>({._nonce = std::string(20000, 'x')}); });
    for (int i = 0; i < 10; i++)
        SocketWorker::Instance()->SendOnceProtocol<EnterBattleFromLobbyReq>({.battleId = 1}, server.Address());
    EXPECT_TRUE(Wait([&] { return received == 10; }));
    EXPECT_FALSE(SocketWorker::Instance()->KickConnected());

    // Id 100 would stand out in the sum if this message arrived anywhere.
    SocketWorker::Instance()->SendOnceProtocol<EnterBattleFromLobbyReq>({.battleId = 100}, DeadAddress(thread));
    Lines told;
    // TakeFailures hands the failures over, so the condition has to keep what it got for the check
    // below.
    EXPECT_TRUE(Wait([&] { return !(told = TakeFailures()).empty(); }));
    EXPECT_THAT(told, ElementsAre(HasSubstr("Lobby2Battle [] ConnectCallback error, ")));
    EXPECT_EQ(received, 10);
}
