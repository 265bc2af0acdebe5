/*
 * Carries the player from a lobby address to a running session as a chain of questions, where the
 * listener for a reply starts what comes next. RequestDataUrl leads to OnDataURLRep, the config
 * and the login panel; then RequestCreateRole or RequestLogin goes on, and OnLobbyLoginRep ends
 * the chain with OnLogin. The requests are static and share their results through Session, above
 * all through EnterBattleData, which OnCreate must have made before a reply is handled.
 */
#include "client/session/login/LobbySession.h"

#include "client/core/ChannelManager.h"
#include "client/core/CommonConfig.h"
#include "client/core/SystemInfoConfig.h"
#include "client/core/loading/LocalizationAssistant.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/network/SocketWorker.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/session/battlefield/GameDataManager.h"
#include "client/session/login/AccountManager.h"
#include "client/session/login/HelpManager.h"
#include "client/session/login/LoginStep.h"
#include "client/session/login/LoginToken.h"
#include "client/session/login/NotifySystem.h"
#include "client/session/player/AfterLogin.h"
#include "client/session/player/LobbyScreen.h"
#include "client/session/player/Membership.h"
#include "client/session/player/RoleProgress.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/SessionActions.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/Lists.h"
#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/device/Device.h"

#include <fmt/format.h>

#include <cstdlib>

void LobbySession::OnCreate()
{
    _isNewRole = false;
    // Made only when there is none, so a component that is created again keeps the user, the role
    // and the addresses already known.
    if (!EnterBattleData) EnterBattleData = Share(EnterBattleFromLobbyReq::Data{});
    SocketWorker::AddProtListener<DataURLRep>(this, &LobbySession::OnDataURLRep);
    SocketWorker::AddProtListener<LobbyCreateRoleRep>(this, &LobbySession::OnLobbyCreateRoleRep);
    SocketWorker::AddProtListener<LobbyLoginRep>(this, &LobbySession::OnLobbyLoginRep);
    Device::Paused().Add(this, &LobbySession::OnPaused);
}

// --- From the lobby's address to the account

void LobbySession::RequestDataUrl(const std::string& hostIp, int32_t port)
{
    SocketWorker::_ServerIP = hostIp;
    SocketWorker::_ServerPort = port;
    // The lobby spreads its work by the role; before there is one any number does.
    const int64_t role = RoleId() > 0 ? RoleId() : std::rand() % 10000;
    SocketWorker::Instance()->ConnectLobby(std::to_string(role));
    LoginStep::Ask<DataURLReq, DataURLRep>({._clientVersion = CommonConfig::Instance().Version()},
                                           "ConnectError_RequestDataUrl");
}

void LobbySession::OnDataURLRep(const Shared<DataURLRep::Data>& reply)
{
    EnterBattleData->_lobbyIp = SocketWorker::_ServerIP;
    EnterBattleData->lobbyPort = SocketWorker::_ServerPort;
    ResourceLoader::LoadConfigAndBundles(reply);
    // It waits for the data.
    ShowLoginPanel();
}

void LobbySession::ShowLoginPanel()
{
    AccountManager::Instance()->ShowLoginPanel();
}

// --- Role and login

void LobbySession::RequestCreateRole()
{
    _isNewRole = true;
    // There is no role id to connect by yet, so the user's id takes its place; it must stand in
    // EnterBattleData before this call.
    SocketWorker::Instance()->ConnectLobby(std::to_string(EnterBattleData->userId));
    LoginStep::Ask<LobbyCreateRoleReq, LobbyCreateRoleRep>({._roleName = AccountManager::NickName,
                                                            ._xid = Session::CurrentAccount(),
                                                            .userId = EnterBattleData->userId,
                                                            ._platform = SystemInfoConfig::GetPlatform(),
                                                            ._acquisitionChannel = ChannelManager::GetStoreChannel(),
                                                            ._ipAddress = SystemInfoConfig::GetDeviceIp(),
                                                            ._sessionID = MonitorSessionId},
                                                           "ConnectError_LobbyCreateRoleReq");
}

void LobbySession::OnLobbyCreateRoleRep(const LobbyCreateRoleRep::Data& reply)
{
    // ROLE_EXIST is no failure: the login goes on with the roleId of the reply. Only SUCCESS makes
    // it a first login, as the lobby has then really made a role.
    if (reply.retCode != LobbyCreateRoleRep::SUCCESS && reply.retCode != LobbyCreateRoleRep::ROLE_EXIST) {
        engine::Log::Error("create role rep error retCode:{0}", reply.retCode);
        AccountManager::SetCurrentAccount({});
        return SessionActions::Current().Reload(Localization::Get("ERROR"), Localization::GetErrMsg(reply.retCode),
                                                Localization::Get("CONNECTING_AGAIN"));
    }
    IsFirstLogin = reply.retCode == LobbyCreateRoleRep::SUCCESS;
    RequestLogin(reply.roleId, {});
}

// "+0800"; the whole hour that is next.
static std::string TimeZone()
{
    // Half hours round up: 330 minutes give 360 / 60 = 6, so "+0600". For -210 the hours come from
    // the absolute value, 240 / 60 = 4, so "-0400".
    const int minutes = Clock::DeviceZone();
    return fmt::format("{}{:02}00", minutes > 0 ? '+' : '-', (std::abs(minutes) + 30) / 60);
}

// Serves the first login and a repeated one alike. An empty sessionID makes a new token from the
// role, the user and the server's time, so userId must be known by then; a given one is sent
// unchanged.
void LobbySession::RequestLogin(int64_t roleId, const std::string& sessionID)
{
    EnterBattleData->roleId = roleId;
    SocketWorker::Instance()->ConnectLobby(std::to_string(roleId));
    const LoginToken token{roleId, EnterBattleData->userId};
    LoginStep::Ask<LobbyLoginReq, LobbyLoginRep>(
        {.roleId = roleId,
         ._token = ChannelManager::GetIsHuaiwei() ? NotifySystem::Instance().DeviceToken() : "",
         .channel = NotifySystem::MobileSystem(),
         ._sessionID = sessionID.empty() ? token.Make(ServerClock::Now()) : sessionID,
         ._platform = SystemInfoConfig::GetPlatform(),
         ._deviceName = SystemInfoConfig::GetDeviceName(),
         ._hardwareVersion = Device::Model(),
         ._deviceType = SystemInfoConfig::GetDeviceType(),
         ._operatingSystem = SystemInfoConfig::GetOperatingSystem(),
         ._manufacturer = "Apple Inc",
         ._timezoneOffset = TimeZone(),
         ._userLanguage = std::string(NameOf(Localization::CurLanguage())),
         ._userLocale = SystemInfoConfig::UserLocale(),
         ._acquisitionChannel = ChannelManager::GetStoreChannel(),
         ._ipAddress = SystemInfoConfig::GetDeviceIp(),
         ._clientVersion = CommonConfig::Instance().Version(),
         .loginWay = SystemInfoConfig::GetLoginType(Session::CurrentAccount())},
        "ConnectError_RequestLogin");
}

void LobbySession::OnLobbyLoginRep(const Shared<LobbyLoginRep::Data>& reply)
{
    // Moves the step count on as well as ending the wait, so a question that is still open, such
    // as an earlier login, ends without an error box.
    LoginStep::End();
    // A login that was repeated after a pause is answered twice: only the session is new.
    if (LobbyScreen::Current() && reply->retCode == LobbyLoginRep::SUCCESS) return InitLobbyData(*reply);
    // Only a login without a lobby screen, or a refused one, comes this far. RoleData is set
    // before the code is checked, so it holds a refused reply too.
    GameDataManager::CountTry();
    IsLoginLobbySuccess = false;
    RoleData = reply;
    if (reply->retCode == LobbyLoginRep::EROR) return ReLoginForError("ConnectError_LobbyLoginError");
    if (reply->retCode != LobbyLoginRep::SUCCESS)
        return SessionActions::Current().Reload(Localization::Get("ERROR"), Localization::GetErrMsg(reply->retCode),
                                                Localization::Get("CONNECTING_AGAIN"));
    // The session comes first, because what follows builds on it: RefreshDeviceToken, for one,
    // sends nothing unless Session::IsLogined() holds. OnLogin comes last, when the other services
    // have been told.
    InitLobbyData(*reply);
    RoleProgress::SetTechTreeFreeTime(reply->techTreeFreeTime);
    Monitor::Login();
    LocalizationAssistant::Instance()->OnLoginOk();
    HelpManager::Instance().Init();
    NotifySystem::Instance().RefreshDeviceToken();
    AfterLogin::Run();
    OnLogin();
}

struct HostAndPort {
    std::string host;
    int32_t port;
};

static std::optional<HostAndPort> ReadAddress(const std::string& address)
{
    // "host:9000" gives "host" and 9000. Without a colon, or with a port that is not a number,
    // there is no address.
    const std::vector<std::string> parts = config::Split(address, ':');
    const std::optional<int32_t> port = parts.size() > 1 ? config::ReadInt(parts[1]) : std::nullopt;
    if (!port) return {};
    return HostAndPort{parts[0], *port};
}

// Runs for a full login and for a mere renewal, so it should hold only what can be set again while
// the lobby or a battle is going on.
void LobbySession::InitLobbyData(const LobbyLoginRep::Data& data)
{
    SessionId = data._sessionId;
    ServerClock::Set(data.serverTimeWithTimeZone);
    ServerTimeOffsetHours = data.serverTimeOffsetHours;

    Membership::Set(data.gangId, data._gangName, data._badgeId);
    EnterBattleData->contribution = data.contribution;
    EnterBattleData->lobbyRoleLevel = data.level;
    EnterBattleData->_userName = data._roleName;
    // An address that cannot be read leaves the earlier value in place; for the lobby that is the
    // one from OnDataURLRep.
    if (const auto inner = ReadAddress(data._lobbyIntranetServer)) {
        EnterBattleData->_lobbyIntranetIp = inner->host;
        EnterBattleData->lobbyIntranetPort = inner->port;
    }
    if (const auto lobby = ReadAddress(data._lobbyServer)) {
        EnterBattleData->_lobbyIp = lobby->host;
        EnterBattleData->lobbyPort = lobby->port;
    }
    if (const auto loop = ReadAddress(data._lobbyLoopServer)) {
        GameDataManager::SetLoopServer(loop->host, loop->port);
        SocketWorker::Instance()->ConnectLobbySync(loop->host, loop->port, std::to_string(RoleId()));
    }
}

// --- While it lasts

bool LobbySession::IsOfSession(const LobbySynPoolRep::Data& reply)
{
    // The error word is refused even if SessionId should hold the same word, so it never passes
    // for a match.
    return reply._sessionId == SessionId && reply._sessionId != "sessionError";
}

void LobbySession::ReLoginForError(const std::string& code)
{
    ResourceLoader::SendErrorReport(3, code);
    SessionActions::Current().Reload(Localization::Get("ERROR"), Localization::Get(code),
                                     Localization::Get("CONNECTING_AGAIN"));
}

void LobbySession::OnPaused(bool paused)
{
    // Acts only on the return from a pause, when a role is known but the login is not there. The
    // empty id asks for a fresh token; with the lobby's screen up, a success then just renews the
    // session.
    if (!paused && !IsLogined() && RoleId() > 0) RequestLogin(RoleId(), {});
}
