/*
 * Declares the chat service that speaks over a single socket. Calls turn into requests, and Update
 * later raises the inherited signals from what has arrived. A login lives in the inbox and socket
 * together, which LogIn replaces as a pair.
 */
#pragma once

#include "client/chat/service/ChatService.h"
#include "protocol/messages/chat/service.h"

class NetInbox;
class NetSocket;
class ProfanityFilter;

// The service of the stand-in servers. Its address is the game's key.
class SocketChatService : public ChatService {
public:
    SocketChatService();
    // Defined in the source file, where ProfanityFilter is complete; unique_ptr cannot delete a
    // type that is only declared.
    ~SocketChatService() override;

    void Init(const std::string& appKey, const std::string& appSecret) override;
    int32_t LogIn(const std::string& userId, const std::string& password) override;
    void LogOut() override;
    void SetPaused(bool) override {}
    void Update() override;

    void JoinRoom(const std::string& room) override;
    void LeaveRoom(const std::string& room) override;
    int64_t Send(Type type, const std::string& receiver, const std::vector<uint8_t>& content) override;
    std::string Filter(const std::string& text) override;

    void QueryHistory(Type type, const std::string& target, int32_t count) override;
    void ForgetContact(const std::string& contact) override;
    void ForgetBefore(int64_t seconds) override;
    void QueryContacts() override;
    void QueryProfile(const std::string& userId) override;
    void SetProfile(const Profile& profile) override;
    void QueryBans() override;

private:
    template <class Request>
    void Ask(const typename Request::Data& request);
    void Receive(int32_t pid, const std::vector<uint8_t>& bytes);
    void OnLost();

    std::string _address, _secret, _user, _password;
    // One for each login, so Update can tell by comparing it whether a listener has logged in
    // anew.
    std::shared_ptr<NetInbox> _inbox;
    std::shared_ptr<NetSocket> _socket;
    bool _isLoggedIn = false;
    // Counts on across logins, so numbers do not repeat within one service object.
    int64_t _lastRequest = 0;
    // Empty until the first login reply; kept after a logout.
    std::unique_ptr<ProfanityFilter> _filter;
};
