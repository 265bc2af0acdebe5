#include "client/chat/service/SocketChatService.h"
#include "config/tables/Lists.h"
#include "standin/people/ChatServer.h"

#include <gmock/gmock.h>

#include <chrono>
#include <thread>

using testing::ElementsAre;

// Two clients on one machine, over real sockets.
class SocketChatServiceTest : public testing::Test {
protected:
    using Lines = std::vector<std::string>;
    struct Client : Tracked {
        explicit Client(const standin::ChatServer& server)
        {
            const auto parts = config::Split(server.Key(), '@');
            service.Init(parts[0], parts[1]);
            // The handlers copy this local function, which itself holds only the client's address,
            // so a Client has to stay where it was made.
            const auto note = [this](const std::string& what) { heard.push_back(what); };
            service.onLogin.Add(this,
                                [=](int32_t result, const std::string&) { note("login " + std::to_string(result)); });
            service.onLogout.Add(this, [=] { note("logout"); });
            service.onJoined.Add(this, [=](int32_t, const std::string& room) { note("in " + room); });
            service.onSent.Add(this, [=](int64_t, int32_t result) { note("sent " + std::to_string(result)); });
            service.onMessage.Add(this, [=](const ChatService::Message& message) { note(Read(message)); });
            service.onBans.Add(this, [=](const auto&) { note("bans"); });
            service.onHistory.Add(this, [=](ChatService::Type, const std::string& target, const auto& messages) {
                note("history " + target);
                for (const auto& message : messages)
                    note(Read(message));
            });
        }
        // Gives sender, receiver and text; for a room the receiver is the room, as in
        // "12>7:hello".
        static std::string Read(const ChatService::Message& message)
        {
            return message.sender + ">" + message.receiver + ":" +
                   std::string(message.content.begin(), message.content.end());
        }
        void Say(ChatService::Type type, const std::string& to, const std::string& text)
        {
            service.Send(type, to, {text.begin(), text.end()});
        }

        SocketChatService service;
        Lines heard;
    };

    // What a client hears next, so many times.
    static Lines Hear(Client& client, size_t count)
    {
        using namespace std::chrono;
        // Only this client is updated, so the other's events wait for its own turn. After 60
        // seconds the loop gives up and returns what there is, and the comparison fails. Lines
        // beyond the count are returned too, and the list is emptied for the next call.
        for (const auto end = steady_clock::now() + 60s; client.heard.size() < count && steady_clock::now() < end;) {
            client.service.Update();
            std::this_thread::sleep_for(1ms);
        }
        return std::exchange(client.heard, {});
    }

    standin::ServerThread thread;
    standin::ChatServer server{thread, "secret"};
    Client ann{server}, bo{server};
};

TEST_F(SocketChatServiceTest, TwoPlayersTalk)
{
    ann.service.LogIn("11", "guessed");
    EXPECT_THAT(Hear(ann, 1), ElementsAre("login 1"));
    ann.service.LogIn("11", "secret");
    bo.service.LogIn("12", "secret");
    EXPECT_THAT(Hear(ann, 1), ElementsAre("login 0"));
    EXPECT_THAT(Hear(bo, 1), ElementsAre("login 0"));
    EXPECT_EQ(ann.service.Filter("a spamword!"), "a ********!");

    ann.service.JoinRoom("7");
    EXPECT_THAT(Hear(ann, 1), ElementsAre("in 7"));
    // Bo isn't in the room yet, so sending fails with 1, and Ann's next line is "hello" and not
    // this one.
    bo.Say(ChatService::Type::Room, "7", "from outside");
    EXPECT_THAT(Hear(bo, 1), ElementsAre("sent 1"));
    bo.service.JoinRoom("7");
    bo.Say(ChatService::Type::Room, "7", "hello");
    EXPECT_THAT(Hear(bo, 2), ElementsAre("in 7", "sent 0"));
    EXPECT_THAT(Hear(ann, 1), ElementsAre("12>7:hello"));
    ann.Say(ChatService::Type::Private, "12", "psst");
    EXPECT_THAT(Hear(bo, 1), ElementsAre("11>12:psst"));

    bo.service.LogOut();
    EXPECT_THAT(Hear(bo, 1), ElementsAre("logout"));
    ann.Say(ChatService::Type::Private, "12", "are you there?");
    // The first "sent 0" belongs to "psst", which Ann hasn't collected yet. The second shows that
    // a message to someone logged out is accepted; Bo gets it right after his next login.
    EXPECT_THAT(Hear(ann, 2), ElementsAre("sent 0", "sent 0"));
    bo.service.LogIn("12", "secret");
    EXPECT_THAT(Hear(bo, 2), ElementsAre("login 0", "11>12:are you there?"));
    // A limit of 1 brings the latest message and leaves out "psst".
    bo.service.QueryHistory(ChatService::Type::Private, "11", 1);
    EXPECT_THAT(Hear(bo, 2), ElementsAre("history 11", "11>12:are you there?"));
}
