#pragma once

#include "protocol/messages/chat/service.h"
#include "standin/net/TcpServer.h"

#include <deque>
#include <map>
#include <set>

namespace standin {

// The instant-message service over which players talk. Whoever logs in with the right password and the game's secret
// is the user that he says he is.
class ChatServer {
public:
    ChatServer(ServerThread& thread, std::string password);
    ~ChatServer();

    // What the lobby gives to players: the game's key, which is the address here, and its secret.
    std::string Key() const { return server->Address() + "@" + Secret; }

private:
    static constexpr const char* Secret = "stand-in";
    static constexpr size_t Kept = 100; // messages of a room, and between two users

    using Message = qvio::Shared<qv::ServiceMessage>;
    struct User {
        std::weak_ptr<Peer> connection;
        std::string nickname, extra;
        std::map<std::string, std::deque<Message>> talks; // by the other user
        std::deque<Message> missed;                       // that came while nobody was there
    };
    struct Room {
        std::set<std::string> users;
        std::deque<Message> said;
    };

    Answers MakeAnswers();
    void AnswerRooms(Answers& answers);
    void AnswerUsers(Answers& answers);
    void Pass(const Message& message);
    void Tell(const std::string& user, const Message& message);

    // Answers only those who have logged in.
    template <class Request>
    void On(Answers& answers,
            std::function<void(const typename Request::Data&, const std::string& user, Peer&)> answer);

    const std::string password;
    std::vector<std::weak_ptr<Peer>> strangers;
    std::map<const Peer*, std::string> names;
    std::map<std::string, User> users;
    std::map<std::string, Room> rooms;
    std::unique_ptr<TcpServer> server;
};

}
