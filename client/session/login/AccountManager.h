#pragma once

#include "client/core/Session.h"
#include "client/session/login/IAccountChannel.h"
#include "engine/object/Component.h"
#include "protocol/messages/auth/auth.h"
#include "protocol/messages/lobby/role.h"

// Turns an account into a role of the lobby: logs in with the account that the device remembers, or asks the player for
// one, and hands the role on to LobbySession.
class AccountManager : public Component {
public:
    static Ref<AccountManager> Instance();
    // Once in a run, again after a failure.
    void Init();
    static bool IsInit();

    // Empty before the first login, Empty_Account after one that the account server refused.
    static std::string CurrentAccount() { return Session::CurrentAccount(); }
    static void SetCurrentAccount(const std::string& account);
    static constexpr const char* Empty_Account = "Empty";
    // Names a new role.
    static std::string NickName;

    // With the remembered account, else through the login window.
    void ShowLoginPanel();
    // With an account of this build's store, or of another service by the class of its channel.
    void Login();
    void Login(const std::string& channelClass);
    void DeviceLogin();
    void LoginCallback(bool success, const std::string& nickName, const std::string& accountId);
    // The name and the password are those of the developers' login.
    void RequestAuthReq(const std::string& userName, const std::string& psw, const std::string& userId,
                        const std::string& token = {});

    // The client starts anew: an answer to the login that is under way comes too late.
    void EndLogin();
    void LoginOut(IAccountChannel::Done done = {});
    // Logs out and starts anew.
    void ReLogin();
    // Forgets the account; the new start asks for another one.
    void ChangeAccount();
    void ExitGame();
    void OnLobbyLoginSucess();
    bool IsNewAccount() const { return Session::IsNewAccount; }
    Ref<IAccountChannel> CurChannel() const { return _channel; }
    // That of another service, by its class.
    Ref<IAccountChannel> FindChannel(const std::string& channelClass);

protected:
    void OnCreate() override;

private:
    void InitCallback(bool success);
    void LoginThrough(Ref<IAccountChannel> channel);
    Routine AutoShowLoginPanel();
    template <class Panel>
    void OpenLoginPanel();
    void CloseLoginPanel();
    Routine WaitRequestAuthReq();
    void OnAuthRep(const Shared<AuthRep::Data>& reply);
    void OnLobbyGetRoleIdRep(const LobbyGetRoleIdRep::Data& reply);
    void AskToKeepAccount(const LobbyGetRoleIdRep::Data& reply, int64_t roleId, int32_t userId);
    void LoginRequest(int64_t roleId, int32_t userId);

    Ref<IAccountChannel> _channel;
    Ref<Component> _panelLogin;
    Routine _stratLogin;
    Routine _waitForData;
    bool _isInit = false;
    bool _isAutoLogin = false;
    bool _isLogining = false; // from the account to its role
};
