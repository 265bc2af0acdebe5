/*
 * Gives the chat tests a message service that records what the client does and answers only as
 * told, and a base class that connects a lobby player to it. ChatTest makes the manager build a
 * ServiceInHand, and Connect opens the lobby and picks up both. Tests then raise the service's
 * events, mostly through Arrive and Command, and read its public fields. Answers to logins, joins
 * and profile queries are posted to the loop, so they take effect only once time passes or the
 * loop settles.
 */
#pragma once

#include "client/chat/ChatLimits.h"
#include "client/chat/ChatManager.h"
#include "client/chat/PanelChat.h"
#include "client/core/time/ServerClock.h"
#include "engine/Loop.h"
#include "tests/fixtures/InLobby.h"

#include <set>

// The message service in a test's hand.
class ServiceInHand : public ChatService {
public:
    // The service made last. Posted answers go through it and not through the service that was
    // asked, so one has to exist when the loop runs.
    static inline ServiceInHand* current = nullptr;
    ServiceInHand() { current = this; }
    ~ServiceInHand() override
    {
        // A newer service may have taken the place already and must keep it.
        if (current == this) current = nullptr;
    }

    void Init(const std::string&, const std::string&) override {}
    int32_t LogIn(const std::string& userId, const std::string& given) override
    {
        password = given;
        logins++;
        // Posted, so LogIn has returned before the answer comes. With answers off the attempt is
        // counted but stays open.
        if (answers) Loop::Post([userId] { current->onLogin.Raise(Done, userId); });
        return Done;
    }
    void LogOut() override { onLogout.Raise(); }
    void SetPaused(bool) override {}
    void JoinRoom(const std::string& room) override
    {
        rooms.insert(room);
        Loop::Post([room] { current->onJoined.Raise(Done, room); });
    }
    void LeaveRoom(const std::string& room) override { rooms.erase(room); }
    int64_t Send(Type type, const std::string& receiver, const std::vector<uint8_t>& content) override
    {
        RecvMessageBean message;
        // Reads the bytes back into a message, so tests check what was really encoded for sending.
        qvio::OctetsStream os(content);
        message.Unmarshal(os);
        sent.push_back({type, receiver, message});
        // Messages are numbered from 1. Tests hand this number to onSent to report on a message.
        return std::ssize(sent);
    }
    std::string Filter(const std::string& text) override { return text == "bad" ? "***" : text; }
    void QueryHistory(Type, const std::string&, int32_t) override {}
    void ForgetContact(const std::string&) override {}
    void ForgetBefore(int64_t) override {}
    void QueryContacts() override {}
    void QueryProfile(const std::string& userId) override
    {
        Loop::Post([userId] { current->onProfile.Raise(userId, current->profile); });
    }
    void SetProfile(const Profile& changed) override { profile = changed; }
    void QueryBans() override { queriedBans++; }

    struct Sent {
        Type type;
        std::string receiver;
        RecvMessageBean message;
    };
    std::vector<Sent> sent;
    std::set<std::string> rooms;
    Profile profile;
    std::string password;
    bool answers = true;
    int logins = 0, queriedBans = 0;
};

// A player in the lobby whose chat is connected.
class ChatTest : public InLobby {
protected:
    static constexpr int64_t Ann = 11, Bo = 12, World = ChatChannels::LOBBY_CHANNEL_ID;

    ChatTest()
    {
        // Has to be in place before OpenLobby, since the chat makes its service from it.
        ChatService::Make = [] { return std::make_unique<ServiceInHand>(); };
        role._addressChatServer = "key@secret";
        role.hornCnt = 2;
    }

    void Connect()
    {
        OpenLobby();
        Pass(0.2);
        chat = ChatManager::Instance();
        service = ServiceInHand::current;
        ASSERT_TRUE(service && chat->IsConnected());
    }

    // The client has started anew.
    void LogInAgain()
    {
        chat = ChatManager::Instance();
        chat->OnLoginOk(role._addressChatServer);
        service = ServiceInHand::current;
    }

    static ChatChannels& Channels() { return ChatManager::Channels(); }
    static int64_t Now() { return ServerClock::Now(); }
    // As somebody has sent it, whoever he says he is.
    static ChatService::Message Sent(int64_t sender, int64_t receiver, const RecvMessageBean& message)
    {
        const auto bytes = qvio::ToBytes(message);
        // Whatever goes to the player's own id is private, all else is a room. The service's time
        // is in whole seconds, while the message inside carries milliseconds.
        return {.type = receiver == Role ? ChatService::Type::Private : ChatService::Type::Room,
                .sender = std::to_string(sender),
                .receiver = std::to_string(receiver),
                .time = Now() / 1000,
                .content = {bytes.View().begin(), bytes.View().end()}};
    }
    void Arrive(int64_t sender, int64_t receiver, const RecvMessageBean& message)
    {
        service->onMessage.Raise(Sent(sender, receiver, message));
        Settle();
    }
    static RecvMessageBean From(int64_t sender, const std::string& text, int64_t time = Now())
    {
        // Any sender but Ann is called "Bo", even 0 or a stranger, so tests should tell people
        // apart by id.
        return {.fromRoleId = sender,
                ._fromName = sender == Ann ? "Ann" : "Bo",
                ._message = text,
                .createTime = time,
                .msgType = Normal};
    }
    static RecvMessageBean Order(int64_t sender, ChatCmdType type, const ChannelInfoBean& info, int64_t about,
                                 int64_t time = Now())
    {
        // A command travels as an ordinary chat message whose text is the written-out
        // ChatCmdMessage. Only msgType tells it from something said. The role it concerns goes
        // into toRoleId, and tests pass -1 where it is meant for no single one.
        RecvMessageBean message = From(sender, ChatCmdMessage{type, CHAT_CHANNEL_PRIVATE, info}.ToText(), time);
        message.msgType = ChatContentType::Command;
        message.toRoleId = about;
        return message;
    }
    void Command(int64_t sender, int64_t receiver, ChatCmdType type, const ChannelInfoBean& info, int64_t about)
    {
        Arrive(sender, receiver, Order(sender, type, info, about));
    }
    Lines Said(int64_t channel) const
    {
        Lines texts;
        for (const auto& message : chat->GetChannelData(channel))
            texts.push_back(message->_message);
        return texts;
    }

    Ref<ChatManager> chat;
    ServiceInHand* service = nullptr;
};
