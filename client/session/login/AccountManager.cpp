/*
 * Takes a login from an account to a role. The account comes from the device, a channel or a login
 * window and goes out in an AuthReq; the reply brings the user id, with which the lobby is asked
 * for the role, and LobbySession takes over from there. _isLogining marks a login under way:
 * replies that arrive without it are dropped, and a second login through a channel is not begun.
 * Two routines wait for the resources, one to choose the way in and one to send a channel's
 * account; EndLogin stops both.
 */
#include "client/session/login/AccountManager.h"

#include "client/core/ChannelManager.h"
#include "client/core/Manager.h"
#include "client/core/Session.h"
#include "client/core/SystemInfoConfig.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/network/SocketWorker.h"
#include "client/core/texts/Localization.h"
#include "client/session/cheats/Cheater.h"
#include "client/session/login/DeviceAccountChannel.h"
#include "client/session/login/LobbySession.h"
#include "client/session/login/LoginStep.h"
#include "client/session/login/LoginToken.h"
#include "client/session/login/PanelCorvaneLoginAccount.h"
#include "client/session/login/PanelDebugLogin.h"
#include "client/session/login/PanelLoginAccount.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/SessionActions.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/UIManager.h"
#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "toolkit/design/Format.h"

std::string AccountManager::NickName;

Ref<AccountManager> AccountManager::Instance()
{
    static Ref<AccountManager> instance;
    return GameUtils::AddManager(instance);
}

void AccountManager::SetCurrentAccount(const std::string& account)
{
    Preferences::SetText("CurAccount", account);
}

static bool RemembersAccount()
{
    // A refused account is stored as Empty_Account, which counts as none, so the next start does
    // not try it again.
    const std::string account = Session::CurrentAccount();
    return !account.empty() && account != AccountManager::Empty_Account;
}

void AccountManager::OnCreate()
{
    SocketWorker::AddProtListener<AuthRep>(this, &AccountManager::OnAuthRep);
    SocketWorker::AddProtListener<LobbyGetRoleIdRep>(this, &AccountManager::OnLobbyGetRoleIdRep);
    const AppChannel* store = ChannelManager::GetAppChannel();
    // Without a store, or with a class that is no IAccountChannel, _channel stays null. Init then
    // does nothing and LoginOut reports success at once.
    const Ref<Component> channel = store ? Owner().Add(store->accountClassName) : Ref<Component>();
    _channel = channel.As<IAccountChannel>();
    if (!_channel) Log::Warning("This build has no account channel");
}

void AccountManager::Init()
{
    // _isInit is set only by a success, so Init can run again after a failure, as the notice's
    // button does.
    if (_isInit || !_channel) return;
    _channel->Init([this](bool success, const std::string&) { InitCallback(success); });
}

bool AccountManager::IsInit()
{
    return Instance()->_isInit;
}

void AccountManager::InitCallback(bool success)
{
    _isInit = success;
    // A channel that logs in by itself starts here, without waiting for ShowLoginPanel.
    if (success && ChannelManager::GetIsSelfLoginChannel()) Login();
    if (!success)
        Tell("SDKInitError_Notice", Localization::Get("SDKInitError_Reinit"), "OK", [] { Instance()->Init(); });
}

// --- Which account

void AccountManager::ShowLoginPanel()
{
    // A store's account may have logged in by itself.
    if (_isLogining) return;
    // An earlier routine may still be waiting for the resources; stopped here, it cannot open a
    // window beside the new one.
    _stratLogin.Stop();
    if (!_panelLogin) _stratLogin = StartRoutine(AutoShowLoginPanel());
}

// Whatever login was under way has come to nothing.
template <class Panel>
void AccountManager::OpenLoginPanel()
{
    _isLogining = false;
    _panelLogin = UIManager::Instance()->AddPopupPanel<Panel>();
}

void AccountManager::CloseLoginPanel()
{
    if (_panelLogin) UIManager::Instance()->RemovePopupPanel(Ref<Object>(&_panelLogin->Owner()));
}

void AccountManager::EndLogin()
{
    // Cleared so that OnAuthRep and OnLobbyGetRoleIdRep ignore answers that are still on their
    // way.
    _isLogining = false;
    LoginStep::End();
    _stratLogin.Stop();
    _waitForData.Stop();
}

Routine AccountManager::AutoShowLoginPanel()
{
    // Reset first, because only the branch for a remembered account may set it. It goes out as
    // isQuick in the AuthReq.
    _isAutoLogin = false;
    co_await Until(ResourceLoader::IsReady);
    UIManager::Instance()->ShowLoadingBkg();
    // Apple's accounts need a new proof each time, and the makers' own are asked for in their window.
    if (Cheater::GetValue(Cheater::KEY_ShowDebugLogin)) {
        OpenLoginPanel<PanelDebugLogin>();
    } else if (ChannelManager::GetIsCorvane()) {
        OpenLoginPanel<PanelCorvaneLoginAccount>();
    } else if (RemembersAccount() && !CurrentAccount().starts_with("AP@")) {
        _isAutoLogin = !ChannelManager::GetIsSelfLoginChannel();
        RequestAuthReq({}, {}, CurrentAccount());
    } else if (ChannelManager::GetIsSelfLoginChannel() || ChannelManager::GetIsQZ()) {
        Login();
    } else {
        OpenLoginPanel<PanelLoginAccount>();
    }
}

void AccountManager::Login()
{
    LoginThrough(_channel);
}

void AccountManager::Login(const std::string& channelClass)
{
    LoginThrough(FindChannel(channelClass));
}

Ref<IAccountChannel> AccountManager::FindChannel(const std::string& channelClass)
{
    return Owner().Add(channelClass).As<IAccountChannel>();
}

void AccountManager::DeviceLogin()
{
    LoginThrough(Owner().Add<DeviceAccountChannel>());
}

void AccountManager::LoginThrough(Ref<IAccountChannel> channel)
{
    // An account is already on its way to its role; another login would mix its replies with that
    // one's.
    if (_isLogining) return;
    if (!channel) return ShowLoginPanel();
    _isAutoLogin = false;
    // Held for as long as the channel's login runs; LoginCallback lifts it whether the login
    // succeeded or failed.
    ResourceLoader::IsForceNoPause = true;
    channel->Login([this](bool success, const std::string& nickName, const std::string& accountId) {
        LoginCallback(success, nickName, accountId);
    });
}

void AccountManager::LoginCallback(bool success, const std::string& nickName, const std::string& accountId)
{
    ResourceLoader::IsForceNoPause = false;
    // A success that comes while another login is under way, or without an id, is treated as a
    // failure. In the first case ShowLoginPanel returns at once and the running login goes on
    // undisturbed.
    if (success && !_isLogining && !accountId.empty()) {
        _isLogining = true;
        CloseLoginPanel();
        NickName = nickName;
        // Stored before the routine starts, because WaitRequestAuthReq reads the account back from
        // there.
        SetCurrentAccount(accountId);
        // Otherwise the routine that chooses the way in could still open a window over this login.
        _stratLogin.Stop();
        _waitForData = StartRoutine(WaitRequestAuthReq());
        return;
    }
    Log::Warning("Login Fail");
    ShowLoginPanel();
}

Routine AccountManager::WaitRequestAuthReq()
{
    co_await Until(ResourceLoader::IsReady);
    RequestAuthReq({}, {}, CurrentAccount());
}

// --- From the account to the role

static int32_t TypeOf(const std::string& account)
{
    // No beginning is the start of another, so their order does not matter. "FB@12" gives 2.
    static constexpr std::pair<const char*, int32_t> Types[] = {{"GC@", 1}, {"FB@", 2},  {"GP@", 3},    {"D@", 0},
                                                                {"RX@", 0}, {"QZ@", 4},  {"HW@", 5},    {"OPPO@", 6},
                                                                {"AP@", 7}, {"XID@", 8}, {"LUNSHA@", 9}};
    for (const auto& [beginning, type] : Types)
        if (account.starts_with(beginning)) return type;
    // An unknown beginning gets the same type as "D@" and "RX@".
    return 0;
}

void AccountManager::RequestAuthReq(const std::string& userName, const std::string& psw, const std::string& userId,
                                    const std::string& token)
{
    // Only the debug login may go without an id, as it sends a name and a password instead.
    if (userId.empty() && !Cheater::GetValue(Cheater::KEY_ShowDebugLogin)) return Log::Warning("xid is null");
    _isLogining = true;
    CloseLoginPanel();
    const int32_t type = TypeOf(userId);
    // The token is joined to an "AP@" id without a separator: "AP@12" with "xy" goes out as
    // "AP@12xy". For other ids it is left out.
    LoginStep::Ask<AuthReq, AuthRep>({._username = userName,
                                      ._password = psw,
                                      ._xid = userId.starts_with("AP@") ? userId + token : userId,
                                      .type = type,
                                      .isQuick = _isAutoLogin},
                                     "ConnectError_AuthReq");
}

void AccountManager::OnAuthRep(const Shared<AuthRep::Data>& reply)
{
    // EndLogin has been called in the meantime, so the reply belongs to a login that was given up.
    if (!_isLogining) return;
    Session::IsNewAccount = reply->isNew;
    if (reply->authCode != AuthRep::SUCCESS) {
        _isLogining = false;
        // Marked before ReLogin, so that the restarted client does not send the refused account
        // again.
        SetCurrentAccount(Empty_Account);
        // A wrong password is explained first and the restart waits for the player's answer. Any
        // other refusal is reported and restarts at once.
        if (reply->authCode != AuthRep::USERNAME_PASSWORD_NOT_MATCH) {
            ResourceLoader::SendErrorReport(3, std::to_string(reply->authCode));
            return ReLogin();
        }
        return Tell("MsgBox_Title", Localization::Get("LOGIN_EMAL_PWD_ERROR"), "MESSAGEBOX_YES",
                    [] { Instance()->ReLogin(); });
    }
    Session::EnterBattleData->_userName = reply->_username;
    Session::EnterBattleData->userId = reply->userId;
    Monitor::Register();
    // Ticks of 100 ns on the device's clock.
    constexpr int64_t SinceYearOne = 62'135'596'800'000;
    // Milliseconds since year one, moved to local time by the zone's minutes, then 10,000 ticks
    // for each millisecond. A device time of 0 in a zone of 60 minutes gives 62,135,600,400,000
    // ms, or 621,356,004,000,000,000 ticks. It is set before the role request, which carries it.
    LobbySession::MonitorSessionId =
        std::to_string((SinceYearOne + Clock::DeviceTime() + Clock::DeviceZone() * 60'000) * 10'000);

    SocketWorker::Instance()->ConnectLobby(std::to_string(reply->userId));
    LoginStep::Ask<LobbyGetRoleIdReq, LobbyGetRoleIdRep>({.userId = reply->userId,
                                                          ._platform = SystemInfoConfig::GetPlatform(),
                                                          ._acquisitionChannel = ChannelManager::GetStoreChannel(),
                                                          ._userCountry = Device::Country(),
                                                          ._sessionID = LobbySession::MonitorSessionId,
                                                          .isNew = reply->isNew},
                                                         "ConnectError_LobbyGetRoleIdReq");
}

void AccountManager::OnLobbyGetRoleIdRep(const LobbyGetRoleIdRep::Data& reply)
{
    // Tests and clears in one step: a repeated reply is dropped, and this part of the login ends
    // whatever the token holds.
    if (!std::exchange(_isLogining, false)) return;
    const auto token = LoginToken::Read(reply._roleId);
    // A role id that cannot be read as a token ends in a connection error, before any role is
    // requested.
    if (!token) return UIManager::Instance()->ShowConnectionError("ConnectError_LobbyLoginError");
    // Type 0 logs in directly; any other type asks the player first.
    if (reply.type == 0)
        LoginRequest(token->roleId, token->userId);
    else
        AskToKeepAccount(reply, token->roleId, token->userId);
}

// The player has asked for the account to be closed, and may still change their mind.
void AccountManager::AskToKeepAccount(const LobbyGetRoleIdRep::Data& reply, int64_t roleId, int32_t userId)
{
    constexpr int64_t Day = 24 * 60 * 60;
    // All in seconds, the two times being divided down from milliseconds. A request at 1,000,000 s
    // with 7 days ends at 1,604,800; at 1,300,000 there are 304,800 left, which is 3 whole days.
    // The last day, and a time already past, show as 1.
    const int64_t left = reply.time / 1000 + reply.days * Day - Clock::DeviceTime() / 1000;
    const std::string days = std::to_string(std::max<int64_t>(left / Day, 1));
    // Index 0, the confirming button, goes on with the login; any other answer quits the game. The
    // ids are captured by value because the answer comes after this method has returned.
    UIManager::Instance()->ShowMessageBox(
        Localization::Get("SETTTING_LOGOUT_TITLE"), ui::Format(Localization::Get("SETTTING_LOGOUT_CONTENT2"), {days}),
        Localization::Get("SETTTING_LOGOUT_CONFIRM"), Localization::Get("MsgBox_Cancel"),
        [roleId, userId](int32_t index) { index == 0 ? Instance()->LoginRequest(roleId, userId) : Device::Quit(); });
}

void AccountManager::LoginRequest(int64_t roleId, int32_t userId)
{
    Monitor::LoginSuccess();
    // A positive id is an existing role and logs in with a token made anew from the device's time.
    // Zero or less means that there is no role yet, so one is created.
    if (roleId > 0) return LobbySession::RequestLogin(roleId, LoginToken{roleId, userId}.Make(Clock::DeviceTime()));
    Session::EnterBattleData->roleId = 0;
    LobbySession::RequestCreateRole();
}

void AccountManager::OnLobbyLoginSucess()
{
    // Only a channel that is an IHMSChannel is told; for others, or without a channel, the cast
    // gives null.
    if (const auto huawei = _channel.As<IHMSChannel>()) huawei->LobbyLoginSucess();
}

// --- Out

void AccountManager::LoginOut(IAccountChannel::Done done)
{
    _isAutoLogin = false;
    // Ends the login before the channel logs out, so that no late reply carries it on in the
    // meantime.
    EndLogin();
    if (!done)
        done = [](bool success, const std::string& message) {
            if (!success) Log::Error("LoginOutCallback Error:{}", message);
        };
    // A build without a store has nothing to log out of.
    _channel ? _channel->LoginOut(std::move(done)) : done(true, {});
}

void AccountManager::ReLogin()
{
    // The reload waits for the channel's answer and follows only a success. Without a channel
    // LoginOut answers at once.
    LoginOut([](bool success, const std::string&) {
        if (success) SessionActions::Current().Reload();
    });
}

void AccountManager::ExitGame()
{
    if (_channel) _channel->ExitGame([](bool, const std::string&) {});
}

void AccountManager::ChangeAccount()
{
    // Emptied before ReLogin, because the new start looks here for a remembered account and must
    // find none.
    SetCurrentAccount({});
    LobbySession::IsChangeAccountLogin = true;
    ReLogin();
}
