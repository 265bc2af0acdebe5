#pragma once

#include "client/core/network/Questions.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"

#include <memory>
#include <string>
#include <vector>

class HttpChannels;
class NetInbox;
class NetSocket;
struct NetErrorResult;
struct SocketState;

// The client's one way to its servers. Sending returns at once; what arrives is handed out once a frame.
//
//     SocketWorker::Instance()->SendHttpProtocol<LobbyFriendListReq>({.roleId = 1});
//     SocketWorker::AddProtListener<LobbyFriendListRes>(this, &PanelFriends::OnFriendList);
class SocketWorker : public Component {
public:
    // The login fills them in.
    static std::string _ServerIP;
    static int32_t _ServerPort;
    static std::string _RecordServerIP;
    static int32_t _RecordServerPort;

    static Ref<SocketWorker> Instance();
    // Once, at the start of the client: from now on the ping is measured.
    void Init();

    // A listener ends with its owner. It takes the body, `const Message::Data&`, or what keeps it alive,
    // `const Shared<Message::Data>&`. A method that is added again moves to the end.
    template <class Message, class Owner, class Base>
    static void AddProtListener(Owner* owner, void (Base::*method)(const typename Message::Data&))
    {
        AddListener(Message::PROTOCOL_TYPE, owner, method, [owner, method](const qvio::Body& body) {
            (owner->*method)(*static_cast<const typename Message::Data*>(body.Get()));
        });
    }
    template <class Message, class Owner, class Base>
    static void AddProtListener(Owner* owner, void (Base::*method)(const Shared<typename Message::Data>&))
    {
        AddListener(Message::PROTOCOL_TYPE, owner, method,
                    [owner, method](const qvio::Body& body) { (owner->*method)(body.As<Message>()); });
    }
    template <class Message, class Method>
    static void RemoveProtListener(const Tracked* owner, Method method)
    {
        Listeners(Message::PROTOCOL_TYPE).Remove(owner, method);
    }
    // Everything that arrives under a type id, for functions and for scripts.
    static Signal<const qvio::Body&>& Listeners(int32_t pid);

    // To the lobby; the replay server has a channel of its own.
    template <class Message>
    void SendHttpProtocol(const typename Message::Data& body, NetChannelType channel = NetChannelType::Lobby)
    {
        Send(channel, Message::PROTOCOL_TYPE, Message::Data::TYPE, &body);
    }
    template <class Message>
    void SendHttpSync(const typename Message::Data& body)
    {
        Send(NetChannelType::LobbySync, Message::PROTOCOL_TYPE, Message::Data::TYPE, &body);
    }
    template <class Message>
    void SendHttpChat(const typename Message::Data& body)
    {
        Send(NetChannelType::Chat, Message::PROTOCOL_TYPE, Message::Data::TYPE, &body);
    }
    // To the battle that the player is in.
    template <class Message>
    void SendProtocol(const typename Message::Data& body)
    {
        Send(NetChannelType::Battle, Message::PROTOCOL_TYPE, Message::Data::TYPE, &body);
    }
    // To the battle server of ConnectKick.
    template <class Message>
    void SendKick(const typename Message::Data& body)
    {
        Send(NetChannelType::Lobby2Battle, Message::PROTOCOL_TYPE, Message::Data::TYPE, &body);
    }
    // One message to a battle server, over a connection of its own that is closed right after.
    template <class Message>
    void SendOnceProtocol(const typename Message::Data& body, const std::string& address)
    {
        SendOnce(address, Message::PROTOCOL_TYPE, MakeFrame(Message::PROTOCOL_TYPE, Message::Data::TYPE, &body));
    }
    // One request whose reply goes to `onReceive` alone: a body, or none and what went wrong. The caller's own
    // component runs the routine.
    using WWWReceiver = std::function<void(const qvio::Body& reply, const std::string& error)>;
    template <class Message>
    static Routine SendWWWProtocol(const typename Message::Data& body, NetChannelType channel, WWWReceiver onReceive)
    {
        return SendWWW(channel, Message::PROTOCOL_TYPE, MakeFrame(Message::PROTOCOL_TYPE, Message::Data::TYPE, &body),
                       std::move(onReceive));
    }
    void Send(NetChannelType channel, int32_t pid, const qvio::Type& type, const void* body);

    // A request whose answer goes to its asker too, once all listeners have it; see Questions. Windows use Ask in
    // client/ui/waiting/Ask.h: then the player waits for the answer.
    template <class Request>
    void Ask(const typename Request::Data& body, NetChannelType channel, int32_t replyPid, Questions::Answered answered)
    {
        const int32_t question = _questions.Add(channel, Request::PROTOCOL_TYPE, replyPid, std::move(answered));
        Send(channel, Request::PROTOCOL_TYPE, Request::Data::TYPE, &body, question);
    }

    // "host:port"
    void ConnectBattleField(const std::string& address);
    void ConnectKick(const std::string& address);
    void DisconnectBattleField();
    // The same when the battle has let the player go: nobody misses what it still had to answer.
    void LeaveBattle();
    void DisconnectKick();
    void DisconnectChat() { _chatConnected = false; }
    void DisConnectAll();
    // Without a role the lobby and the replay server are asked without one.
    void ConnectLobby(const std::string& roleId = {});
    void ConnectVideoBroadcast(const std::string& roleId = {});
    void ConnectLobbySync(const std::string& ip, int32_t port, const std::string& roleId);
    void ConnectHttpChat(const std::string& ip, int32_t port, const std::string& roleId);

    bool LobbyConnected() const { return _lobbyConnected; }
    bool BattleConnected() const { return _battleConnected; }
    bool ChatConnected() const { return _chatConnected; }
    bool KickConnected() const { return _kickConnected; }
    // The connection to the battle was there, or was to come, and is no more.
    bool IsBattleLost() const;

    // Milliseconds from 1 to 999; 0 before the first measurement.
    int32_t Ping() const { return _ping; }
    void SetPing(int32_t milliseconds);
    Signal<int32_t> onShowPingTitle;

    // Hands one message to its listeners, now. One that wraps others hands out what it holds.
    void ProcessProtocol(int32_t pid, qvio::ByteView payload) { Process(pid, payload, 0); }

    // A test takes the place of all servers: it gets what the client sends, and answers with Receive.
    using Servers = std::function<void(NetChannelType channel, int32_t pid, qvio::ByteView body)>;
    static void Take(Servers servers) { _taken = std::move(servers); }
    static void Release() { Take({}); }
    void Receive(NetChannelType channel, int32_t pid, qvio::ByteView body);

    SocketWorker();
    ~SocketWorker() override;

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    template <class Method>
    static void AddListener(int32_t pid, const Tracked* owner, Method method, Signal<const qvio::Body&>::Function call)
    {
        Listeners(pid).Remove(owner, method);
        Listeners(pid).Add(owner, method, std::move(call));
    }

    void Send(NetChannelType channel, int32_t pid, const qvio::Type& type, const void* body, int32_t question);

    static std::string MakeFrame(int32_t pid, const qvio::Type& type, const void* body);
    void SendOnce(const std::string& address, int32_t pid, std::string frame);
    Routine SendOnceProtocolInternal(std::string address, int32_t pid, std::string frame);
    static Routine SendWWW(NetChannelType channel, int32_t pid, std::string frame, WWWReceiver onReceive);
    std::shared_ptr<NetSocket> Connect(NetChannelType channel, const std::string& address);

    // What the network's threads have brought since the last frame.
    void HandOut();
    void OnConnect(const SocketState& state);
    void OnMessage(const SocketState& state);
    void OnErrors(const std::vector<NetErrorResult>& errors);
    void Process(int32_t pid, qvio::ByteView payload, int depth);
    bool Unwrap(const qvio::Body& body, int depth);
    void ProcessCompressData(int32_t pid, const qvio::Octets& packed, int depth);
    void ProcessInner(int32_t pid, qvio::ByteView payload, int depth);

    static inline Servers _taken;
    std::shared_ptr<NetInbox> _inbox;
    std::shared_ptr<NetSocket> _battleSocket;
    std::shared_ptr<NetSocket> _kickSocket;
    std::unique_ptr<HttpChannels> _http;
    bool _lobbyConnected = false;
    bool _battleConnected = false;
    bool _chatConnected = false;
    bool _kickConnected = false;
    bool isRefreshPing = false;
    int32_t _ping = 0;
    int64_t _pollSentAt = 0;

    Questions _questions{*this};
    const SocketState* _arriving = nullptr;
};
