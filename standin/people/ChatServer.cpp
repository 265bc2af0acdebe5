/*
 * Carries the talk between users: a connection logs in, joins rooms, sends messages and reads back
 * what was said. Login ties connection and user in both directions, through names and through
 * User::connection, and the other handlers know the sender only by names. A message goes from the
 * send request to Pass, which keeps it for the history, and on to Tell, which delivers it or has
 * it wait. Users and rooms come into being when they are first mentioned, and live in memory
 * alone.
 */
#include "standin/people/ChatServer.h"

#include "standin/world/Now.h"

#include <algorithm>

namespace standin {

using namespace qv;
using qvio::Share;

enum Type { Private = 1, InRoom = 2 };
enum Result { Done = 0, Refused = 1 };

ChatServer::ChatServer(ServerThread& thread, std::string password) : password(std::move(password))
{
    // The callbacks use the maps of this object. The server is its last member and so is destroyed
    // before them.
    server = std::make_unique<TcpServer>(thread, MakeAnswers(), [this](const auto& client) {
        // The list is cleared of dead connections only here. Those that have logged in stay on it,
        // so they can log in again.
        std::erase_if(strangers, [](const auto& old) { return old.expired(); });
        strangers.push_back(client);
        // The map goes by bare address, so without this a newcomer could be taken for the user who
        // had that address before.
        names.erase(client.get()); // of one that stood at the same address
    });
}

ChatServer::~ChatServer() = default;

// A request from a connection that isn't in names gets no reply at all. Login is registered
// without this wrapper, since it is what fills names.
template <class Request>
void ChatServer::On(Answers& answers,
                    std::function<void(const typename Request::Data&, const std::string& user, Peer&)> answer)
{
    answers.On<Request>([this, answer = std::move(answer)](const auto& request, Peer& client) {
        if (const auto name = names.find(&client); name != names.end()) answer(request, name->second, client);
    });
}

Answers ChatServer::MakeAnswers()
{
    Answers answers;
    answers.On<ServiceLoginReq>([this](const auto& request, Peer& client) {
        // The handler gets a mere reference. The list supplies the weak pointer that the user is
        // to keep.
        const auto self =
            std::ranges::find_if(strangers, [&](const auto& each) { return each.lock().get() == &client; });
        const bool isKnown = request._password == password && request._appSecret == Secret && !request._userId.empty();
        if (self == strangers.end() || !isKnown)
            return client.Send<ServiceLoginRep>({.result = Refused, ._userId = request._userId});
        User& user = users[request._userId];
        // A user has one connection, and the newest wins. The old one loses its name before it is
        // closed, so it can't speak for the user any more. Logging in twice over the same
        // connection closes nothing.
        if (const auto old = user.connection.lock(); old && old.get() != &client) {
            names.erase(old.get());
            old->Close();
        }
        // Also catches the entry of a connection that is already gone, which the weak pointer
        // above can no longer lead to.
        std::erase_if(names, [&](const auto& each) { return each.second == request._userId; });
        user.connection = *self;
        names[&client] = request._userId;
        client.Send<ServiceLoginRep>({._userId = request._userId, .forbiddenWords = {"spamword"}});
        // The exchange empties the list, so each missed message is sent at one login only, after
        // the login's own reply.
        for (const Message& message : std::exchange(user.missed, {}))
            client.Send<ServiceReceived>({.message = *message});
    });
    AnswerRooms(answers);
    AnswerUsers(answers);
    return answers;
}

void ChatServer::AnswerRooms(Answers& answers)
{
    On<ServiceJoinRoomReq>(answers, [this](const auto& request, const std::string& user, Peer& client) {
        rooms[request._room].users.insert(user);
        client.Send<ServiceJoinRoomRep>({._room = request._room});
    });
    On<ServiceLeaveRoomReq>(answers, [this](const auto& request, const std::string& user, Peer& client) {
        rooms[request._room].users.erase(user);
        client.Send<ServiceLeaveRoomRep>({._room = request._room});
    });
    On<ServiceSendReq>(answers, [this](const auto& request, const std::string& user, Peer& client) {
        // A private message needs no consent of the receiver, who may even be unknown so far. In a
        // room only those may speak who have joined it.
        const bool isThere = request.type == Private || rooms[request._receiver].users.contains(user);
        // The sender has his answer before the message goes out to others.
        client.Send<ServiceSendRep>({.requestId = request.requestId, .result = isThere ? Done : Refused});
        if (!isThere) return;
        Pass(Share(ServiceMessage{.type = request.type,
                                  ._sender = user,
                                  ._receiver = request._receiver,
                                  .time = Now() / 1000,
                                  .content = request.content}));
    });
    On<ServiceHistoryReq>(answers, [this](const auto& request, const std::string& user, Peer& client) {
        const auto& said = request.type == Private ? users[user].talks[request._target] : rooms[request._target].said;
        ServiceHistoryRep::Data reply{.type = request.type, ._target = request._target};
        // Asking for 250 of 100 messages gives all 100, and a negative count gives none. The
        // latest ones are sent, the oldest of them first.
        const auto count = std::clamp<ptrdiff_t>(request.count, 0, std::ssize(said));
        reply.messages.assign(said.end() - count, said.end());
        client.Send<ServiceHistoryRep>(reply);
    });
}

static void Keep(std::deque<qvio::Shared<ServiceMessage>>& said, const qvio::Shared<ServiceMessage>& message,
                 size_t most)
{
    // Each call adds one message and drops at most one, so a list never stays longer than the
    // limit: the 101st pushes out the first.
    said.push_back(message);
    if (said.size() > most) said.pop_front();
}

void ChatServer::Pass(const Message& message)
{
    if (message->type == Private) {
        // Both sides keep a list of their own that points to the same message. So one can forget
        // the talk while the other still has it.
        Keep(users[message->_sender].talks[message->_receiver], message, Kept);
        Keep(users[message->_receiver].talks[message->_sender], message, Kept);
        return Tell(message->_receiver, message);
    }
    Room& room = rooms[message->_receiver];
    Keep(room.said, message, Kept);
    // Users remain in a room when their connection ends. The sender is left out, having had his
    // reply.
    for (const std::string& user : room.users)
        if (user != message->_sender) Tell(user, message);
}

void ChatServer::Tell(const std::string& user, const Message& message)
{
    // Only private messages wait for the next login. What was said in a room can be read from its
    // history.
    if (const auto client = users[user].connection.lock())
        client->Send<ServiceReceived>({.message = *message});
    else if (message->type == Private)
        Keep(users[user].missed, message, Kept);
}

void ChatServer::AnswerUsers(Answers& answers)
{
    // An empty contact means all talks, and 0 for before means all times. Otherwise a message of
    // exactly that time is kept: with 50, the one of 49 goes.
    On<ServiceForgetReq>(answers, [this](const auto& request, const std::string& user, Peer&) {
        for (auto& [other, said] : users[user].talks)
            if (request._contact.empty() || request._contact == other)
                std::erase_if(said,
                              [&](const Message& each) { return request.before == 0 || each->time < request.before; });
    });
    On<ServiceContactsReq>(answers, [this](const auto&, const std::string& user, Peer& client) {
        ServiceContactsRep::Data reply;
        // A forgotten talk remains as an empty list, which is no contact.
        for (const auto& [other, said] : users[user].talks)
            if (!said.empty()) reply.contacts.push_back(other);
        client.Send<ServiceContactsRep>(reply);
    });
    On<ServiceProfileReq>(answers, [this](const auto& request, const std::string&, Peer& client) {
        const User& user = users[request._userId];
        client.Send<ServiceProfileRep>({._userId = request._userId, ._nickname = user.nickname, ._extra = user.extra});
    });
    On<ServiceSetProfileReq>(answers, [this](const auto& request, const std::string& user, Peer&) {
        users[user].nickname = request._nickname;
        users[user].extra = request._extra;
    });
    On<ServiceBansReq>(answers, [](const auto&, const std::string&, Peer& client) { client.Send<ServiceBansRep>({}); });
}

}
