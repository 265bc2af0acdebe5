/*
 * Carries the chat over a socket: requests leave as frames, and replies come back as signals. Init
 * supplies the address and secret that LogIn needs; LogIn opens a socket with a fresh inbox, and
 * Update empties that inbox each time it is called. Update sends the login request once the socket
 * has connected and passes everything else to Receive. Listeners may log in or out while a signal
 * is being raised, so state is changed before raising and checked again afterwards.
 */
#include "client/chat/service/SocketChatService.h"

#include "client/chat/ProfanityFilter.h"
#include "client/core/network/NetInbox.h"
#include "client/core/network/NetSocket.h"
#include "engine/Log.h"
#include "protocol/codec/Frame.h"

#include <utility>

std::function<std::unique_ptr<ChatService>()> ChatService::Make = [] { return std::make_unique<SocketChatService>(); };

SocketChatService::SocketChatService() = default;

SocketChatService::~SocketChatService()
{
    if (_socket) _socket->Close();
}

// Without a connection the request is dropped and no signal tells of it, so callers that wait for
// an answer must allow for none.
template <class Request>
void SocketChatService::Ask(const typename Request::Data& request)
{
    if (_socket && _socket->IsConnected())
        _socket->Send(Request::PROTOCOL_TYPE, qvio::ToFrame(Request::PROTOCOL_TYPE, qvio::ToBytes(request).View()));
}

void SocketChatService::Init(const std::string& appKey, const std::string& appSecret)
{
    _address = appKey;
    _secret = appSecret;
}

// --- The connection

int32_t SocketChatService::LogIn(const std::string& userId, const std::string& userPassword)
{
    if (_isLoggedIn) return AlreadyLoggedIn;
    // A login still waiting for its reply is given up here and begun anew, since only an accepted
    // reply sets _isLoggedIn.
    if (_socket) _socket->Close();
    _user = userId;
    _password = userPassword;
    // What an earlier connection still had to say stays in its own.
    _inbox = std::make_shared<NetInbox>();
    _socket = NetSocket::Open(_inbox, NetChannelType::Chat, _address, "");
    // Done only means that connecting has begun; onLogin is raised later by Receive, or by OnLost
    // if the connection fails.
    return Done;
}

void SocketChatService::LogOut()
{
    // Without a socket there is nothing to end, so a second call raises no second onLogout.
    if (!_socket) return;
    _socket->Close();
    _socket = nullptr;
    _isLoggedIn = false;
    // Raised last, when the old state is gone, so that a listener can log in again from here.
    onLogout.Raise();
}

// Needs a socket, which Update checks before calling. The loss is told as a logout if the user was
// logged in, else as a failed login.
void SocketChatService::OnLost()
{
    _socket->Close();
    _socket = nullptr;
    if (std::exchange(_isLoggedIn, false))
        onLogout.Raise();
    else
        onLogin.Raise(NoConnection, _user);
}

void SocketChatService::Update()
{
    // This copy keeps the inbox alive while its results are handled, even if a listener's LogIn
    // replaces _inbox, and lets the code below notice the change.
    const auto current = _inbox;
    if (!_socket || !current) return;
    for (const SocketState& state : current->TakeResults()) {
        if (current != _inbox || !_socket) return; // a listener has logged out or in again
        // The login request has to wait for this state, because Ask drops whatever is sent before
        // the socket is connected.
        if (state._type == SocketStateType::Connect)
            Ask<ServiceLoginReq>(
                {._appKey = _address, ._appSecret = _secret, ._userId = _user, ._password = _password});
        else
            Receive(state._pid, state._data);
    }
    // Errors come after the results, so messages that arrived before the loss are still delivered.
    // The inbox is compared once more because the last listener may have changed it.
    if (current == _inbox && _socket && !current->TakeErrors().empty()) OnLost();
}

// --- Requests

void SocketChatService::JoinRoom(const std::string& room)
{
    Ask<ServiceJoinRoomReq>({._room = room});
}

void SocketChatService::LeaveRoom(const std::string& room)
{
    Ask<ServiceLeaveRoomReq>({._room = room});
}

int64_t SocketChatService::Send(Type type, const std::string& receiver, const std::vector<uint8_t>& content)
{
    // The number goes up even if Ask then drops the message: the caller gets, say, 5, but no
    // onSent for 5 follows.
    Ask<ServiceSendReq>({.requestId = ++_lastRequest,
                         .type = static_cast<int32_t>(type),
                         ._receiver = receiver,
                         .content = qvio::Octets(content)});
    return _lastRequest;
}

std::string SocketChatService::Filter(const std::string& text)
{
    // Before the first login reply there is no word list, and the text comes back unchanged.
    return _filter && !text.empty() ? _filter->CleanTextProfanity(text) : text;
}

void SocketChatService::QueryHistory(Type type, const std::string& target, int32_t count)
{
    Ask<ServiceHistoryReq>({.type = static_cast<int32_t>(type), ._target = target, .count = count});
}

void SocketChatService::ForgetContact(const std::string& contact)
{
    Ask<ServiceForgetReq>({._contact = contact});
}

// Uses the same request as ForgetContact, but fills in the time and leaves the contact unset.
void SocketChatService::ForgetBefore(int64_t seconds)
{
    Ask<ServiceForgetReq>({.before = seconds});
}

void SocketChatService::QueryContacts()
{
    Ask<ServiceContactsReq>({});
}

void SocketChatService::QueryProfile(const std::string& userId)
{
    Ask<ServiceProfileReq>({._userId = userId});
}

void SocketChatService::SetProfile(const Profile& profile)
{
    Ask<ServiceSetProfileReq>({._nickname = profile.nickname, ._extra = profile.extra});
}

void SocketChatService::QueryBans()
{
    Ask<ServiceBansReq>({});
}

// --- What arrives

static ChatService::Message Read(const ServiceMessage& message)
{
    // The bytes are copied, so the message owns its content.
    const auto bytes = message.content.View();
    return {.type = static_cast<ChatService::Type>(message.type),
            .sender = message._sender,
            .receiver = message._receiver,
            .time = message.time,
            .text = message._text,
            .content = {bytes.begin(), bytes.end()}};
}

// Decodes a reply by its id and raises the matching signal. Ids without a case here are ignored.
void SocketChatService::Receive(int32_t pid, const std::vector<uint8_t>& bytes)
{
    // The argument carries nothing but the type, which spares the awkward syntax of naming a
    // lambda's template argument in the call.
    const auto read = [&]<class Reply>(std::type_identity<Reply>) {
        typename Reply::Data body;
        qvio::OctetsStream os(bytes);
        body.Unmarshal(os);
        return body;
    };
    switch (pid) {
    case ServiceLoginRep::PROTOCOL_TYPE: {
        const auto reply = read(std::type_identity<ServiceLoginRep>());
        _isLoggedIn = reply.result == Done;
        // Replaced on every login reply, even a refused one, and before onLogin, so that listeners
        // can already call Filter.
        _filter = std::make_unique<ProfanityFilter>(reply.forbiddenWords);
        return onLogin.Raise(reply.result, reply._userId);
    }
    case ServiceJoinRoomRep::PROTOCOL_TYPE: {
        const auto reply = read(std::type_identity<ServiceJoinRoomRep>());
        return onJoined.Raise(reply.result, reply._room);
    }
    case ServiceLeaveRoomRep::PROTOCOL_TYPE: {
        const auto reply = read(std::type_identity<ServiceLeaveRoomRep>());
        return onLeft.Raise(reply.result, reply._room);
    }
    case ServiceSendRep::PROTOCOL_TYPE: {
        const auto reply = read(std::type_identity<ServiceSendRep>());
        return onSent.Raise(reply.requestId, reply.result);
    }
    case ServiceReceived::PROTOCOL_TYPE:
        return onMessage.Raise(Read(read(std::type_identity<ServiceReceived>()).message));
    case ServiceHistoryRep::PROTOCOL_TYPE: {
        const auto reply = read(std::type_identity<ServiceHistoryRep>());
        std::vector<Message> messages;
        for (const auto& message : reply.messages)
            messages.push_back(Read(*message));
        return onHistory.Raise(static_cast<Type>(reply.type), reply._target, messages);
    }
    case ServiceContactsRep::PROTOCOL_TYPE:
        return onContacts.Raise(read(std::type_identity<ServiceContactsRep>()).contacts);
    case ServiceProfileRep::PROTOCOL_TYPE: {
        const auto reply = read(std::type_identity<ServiceProfileRep>());
        return onProfile.Raise(reply._userId, {reply._nickname, reply._extra});
    }
    case ServiceBansRep::PROTOCOL_TYPE: {
        std::vector<Ban> bans;
        // The loop's reference to bans keeps the whole temporary reply alive until the loop ends.
        for (const auto& ban : read(std::type_identity<ServiceBansRep>()).bans)
            bans.push_back({ban->_channel, ban->_reason, ban->end});
        return onBans.Raise(bans);
    }
    }
}
