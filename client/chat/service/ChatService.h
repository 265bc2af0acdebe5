#pragma once

#include "client/names.h"
#include "engine/object/Signal.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

// The instant-message service over which players talk: rooms, private messages with their history, profiles and bans.
// Users and rooms are named by the game's ids in decimal. Calls return at once; what comes of them is told on the main
// thread. Which service it is depends on the build.
class ChatService {
public:
    enum class Type : int32_t { Private = 1, Room = 2 };
    struct Message {
        Type type;
        std::string sender; // vouched for by the service; empty when it speaks itself
        std::string receiver;
        int64_t time; // seconds since 1970 (UTC)
        std::string text;
        std::vector<uint8_t> content; // where there is no text
    };
    struct Profile {
        std::string nickname, extra;
    };
    struct Ban {
        std::string channel; // contains "all" for everywhere
        std::string reason;
        int64_t end;
    };
    enum Result : int32_t { Done = 0, AlreadyLoggedIn = 7, Advertising = 42, NoConnection = -1 };

    virtual ~ChatService() = default;
    static std::function<std::unique_ptr<ChatService>()> Make;

    // What the game is known by there. Once.
    virtual void Init(const std::string& appKey, const std::string& appSecret) = 0;
    // Gives AlreadyLoggedIn at once, else Done and later onLogin.
    virtual int32_t LogIn(const std::string& userId, const std::string& password) = 0;
    virtual void LogOut() = 0;
    // The device sleeps, or wakes up.
    virtual void SetPaused(bool paused) = 0;
    // Once a frame.
    virtual void Update() {}

    virtual void JoinRoom(const std::string& room) = 0;
    virtual void LeaveRoom(const std::string& room) = 0;
    // Gives the number under which onSent tells how it went.
    virtual int64_t Send(Type type, const std::string& receiver, const std::vector<uint8_t>& content) = 0;
    // The text with forbidden words replaced.
    virtual std::string Filter(const std::string& text) = 0;

    virtual void QueryHistory(Type type, const std::string& target, int32_t count) = 0;
    virtual void ForgetContact(const std::string& contact) = 0;
    virtual void ForgetBefore(int64_t seconds) = 0;
    virtual void QueryContacts() = 0;
    virtual void QueryProfile(const std::string& userId) = 0;
    virtual void SetProfile(const Profile& profile) = 0;
    virtual void QueryBans() = 0;

    Signal<int32_t, const std::string&> onLogin; // the user
    // Also when the connection was lost.
    Signal<> onLogout;
    Signal<int32_t, const std::string&> onJoined, onLeft; // the room
    Signal<int64_t, int32_t> onSent;
    Signal<const Message&> onMessage;
    Signal<Type, const std::string&, const std::vector<Message>&> onHistory; // with whom, or of which room
    Signal<const std::vector<std::string>&> onContacts;
    Signal<const std::string&, const Profile&> onProfile;
    Signal<const std::vector<Ban>&> onBans;
};
