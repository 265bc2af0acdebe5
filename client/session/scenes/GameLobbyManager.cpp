#include "client/session/scenes/GameLobbyManager.h"
#include "client/core/Session.h"

#include "client/core/ChannelManager.h"
#include "client/core/CommonConfig.h"
#include "client/core/SystemInfoConfig.h"
#include "client/core/loading/LocalizationAssistant.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/GameDataManager.h"
#include "client/session/login/AccountManager.h"
#include "client/session/login/HelpManager.h"
#include "client/session/login/LoginToken.h"
#include "client/session/login/NotifySystem.h"
#include "client/session/login/PanelChooseServer.h"
#include "client/session/player/AfterLogin.h"
#include "client/session/player/LobbyRequest.h"
#include "client/session/reports/Monitor.h"
#include "client/session/scenes/DeepLinkManager.h"
#include "client/session/scenes/Logo.h"
#include "client/session/scenes/PanelEnterGameMain.h"
#include "config/tables/Lists.h"
#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/device/Device.h"

#include <cstdlib>

COMPONENT(GameLobbyManager);

Ref<GameLobbyManager> GameLobbyManager::_instance;
bool GameLobbyManager::BackFromeBattle = false;
bool GameLobbyManager::IsLoginLobbySuccess = false;
bool GameLobbyManager::ShowDebugServers = false;
bool GameLobbyManager::IsChangeAccountLogin = false;
bool GameLobbyManager::IsFirstLogin = false;
std::string GameLobbyManager::MonitorSessionId;

void GameLobbyManager::OnCreate()
{
    _instance = this;
    Lobby = this;
    RemindMap.clear();
    if (!EnterBattleData) EnterBattleData = Share(EnterBattleFromLobbyReq::Data{});
    Device::Paused().Add(this, &GameLobbyManager::OnPaused);
}

void GameLobbyManager::OnDestroy()
{
    BackFromeBattle = false;
}

void GameLobbyManager::Start()
{
    Listen();
    UIManager::Instance()->ShowLoadingBkg();
    if (BackFromeBattle) {
        if (RoleId() < 1) return RequestCreateRole();
        return RequestLogin(RoleId(), {});
    }
    if (IsChangeAccountLogin) {
        IsChangeAccountLogin = false;
        return ShowLoginPanel();
    }
    if (ShowDebugServers) {
        GameDataManager::SetIsInBattle(false);
        UIManager::Instance()->AddPopupPanel<PanelChooseServer>();
        return;
    }
    RequestDataUrl(SocketWorker::_ServerIP, SocketWorker::_ServerPort);
}

void GameLobbyManager::Listen()
{
    using Self = GameLobbyManager;
    SocketWorker::AddProtListener<DataURLRep>(this, &Self::OnDataURLRep);
    SocketWorker::AddProtListener<LobbyCreateRoleRep>(this, &Self::OnLobbyCreateRoleRep);
    SocketWorker::AddProtListener<LobbyLoginRep>(this, &Self::OnLobbyLoginRep);
    SocketWorker::AddProtListener<LobbyRequestRes>(this, &Self::OnLobbyRequestRes);
    SocketWorker::AddProtListener<LobbySynPoolRep>(this, &Self::OnLobbySynPoolRep);
    SocketWorker::AddProtListener<EnterBattlecopyRep>(this, &Self::OnEnterBattlecopyRep);
    SocketWorker::AddProtListener<MapDataURLRep>(this, &Self::OnMapDataURLRep);
    SocketWorker::AddProtListener<LobbyJoinRoomRep>(this, &Self::OnLobbyJoinRoomRep);
    SocketWorker::AddProtListener<LobbyCollectBattlefiledRewardRes>(this, &Self::OnLobbyCollectBattlefiledRewardRes);
}

// --- From the lobby's address to the account

void GameLobbyManager::RequestDataUrl(const std::string& hostIp, int32_t port)
{
    UIManager::Instance()->BeginWaiting(UIWaitingEndType::Login, "ConnectError_RequestDataUrl");
    SocketWorker::_ServerIP = hostIp;
    SocketWorker::_ServerPort = port;
    // The lobby spreads its work by the role; before there is one any number does.
    const int64_t role = RoleId() > 0 ? RoleId() : std::rand() % 10000;
    SocketWorker::Instance()->ConnectLobby(std::to_string(role));
    SocketWorker::Instance()->SendHttpProtocol<DataURLReq>({._clientVersion = CommonConfig::Instance().Version()});
}

void GameLobbyManager::OnDataURLRep(const Shared<DataURLRep::Data>& reply)
{
    UIManager::Instance()->EndWaiting();
    EnterBattleData->_lobbyIp = SocketWorker::_ServerIP;
    EnterBattleData->lobbyPort = SocketWorker::_ServerPort;
    ResourceLoader::LoadConfigAndBundles(reply);
    // It waits for the data.
    ShowLoginPanel();
}

void GameLobbyManager::ShowLoginPanel()
{
    AccountManager::Instance()->ShowLoginPanel();
}

// --- Role and login

void GameLobbyManager::RequestCreateRole()
{
    _isNewRole = true;
    SocketWorker::Instance()->ConnectLobby(std::to_string(EnterBattleData->userId));
    UIManager::Instance()->BeginWaiting(UIWaitingEndType::Login, "ConnectError_LobbyCreateRoleReq");
    SocketWorker::Instance()->SendHttpProtocol<LobbyCreateRoleReq>(
        {._roleName = AccountManager::NickName,
         ._xid = AccountManager::CurrentAccount(),
         .userId = EnterBattleData->userId,
         ._platform = SystemInfoConfig::GetPlatform(),
         ._acquisitionChannel = ChannelManager::GetStoreChannel(),
         ._ipAddress = SystemInfoConfig::GetDeviceIp(),
         ._sessionID = MonitorSessionId});
}

void GameLobbyManager::OnLobbyCreateRoleRep(const LobbyCreateRoleRep::Data& reply)
{
    UIManager::Instance()->EndWaiting();
    if (reply.retCode != LobbyCreateRoleRep::SUCCESS && reply.retCode != LobbyCreateRoleRep::ROLE_EXIST) {
        engine::Log::Error("create role rep error retCode:{0}", reply.retCode);
        AccountManager::SetCurrentAccount({});
        return Logo::Reload(Localization::Get("ERROR"), Localization::GetErrMsg(reply.retCode),
                            Localization::Get("CONNECTING_AGAIN"));
    }
    IsFirstLogin = reply.retCode == LobbyCreateRoleRep::SUCCESS;
    RequestLogin(reply.roleId, {});
}

// "+0800"; the whole hour that is next.
static std::string TimeZone()
{
    const int minutes = Clock::DeviceZone();
    return fmt::format("{}{:02}00", minutes > 0 ? '+' : '-', (std::abs(minutes) + 30) / 60);
}

void GameLobbyManager::RequestLogin(int64_t roleId, const std::string& sessionID)
{
    EnterBattleData->roleId = roleId;
    _lastLogin = Clock::RealNow();
    SocketWorker::Instance()->ConnectLobby(std::to_string(roleId));
    UIManager::Instance()->EndWaiting();
    UIManager::Instance()->BeginWaiting(UIWaitingEndType::Login, "ConnectError_RequestLogin");
    const LoginToken token{roleId, EnterBattleData->userId};
    SocketWorker::Instance()->SendHttpProtocol<LobbyLoginReq>(
        {.roleId = roleId,
         ._token = ChannelManager::GetIsHuaiwei() ? NotifySystem::Instance().DeviceToken() : "",
         .channel = NotifySystem::MobileSystem(),
         ._sessionID = sessionID.empty() ? token.Make(Clock::DeviceTime()) : sessionID,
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
         .loginWay = SystemInfoConfig::GetLoginType(AccountManager::CurrentAccount())});
}

void GameLobbyManager::OnLobbyLoginRep(const Shared<LobbyLoginRep::Data>& reply)
{
    UIManager::Instance()->EndWaiting();
    // A login that was repeated after a pause is answered twice: only the session is new.
    if (_panelGameLobby && reply->retCode == LobbyLoginRep::SUCCESS) return InitLobbyData(*reply);
    GameDataManager::CountTry();
    IsLoginLobbySuccess = false;
    RoleData = reply;
    if (reply->retCode == LobbyLoginRep::EROR) return ReLoginForError("ConnectError_LobbyLoginError");
    if (reply->retCode != LobbyLoginRep::SUCCESS)
        return Logo::Reload(Localization::Get("ERROR"), Localization::GetErrMsg(reply->retCode),
                            Localization::Get("CONNECTING_AGAIN"));
    InitLobbyData(*reply);
    _techTreeFreeTime = reply->techTreeFreeTime;
    Monitor::Login();
    LocalizationAssistant::Instance()->OnLoginOk();
    HelpManager::Instance().Init();
    NotifySystem::Instance().RefreshDeviceToken();
    AfterLogin::Run();
    ShowLobby();
}

struct HostAndPort {
    std::string host;
    int32_t port;
};

static std::optional<HostAndPort> ReadAddress(const std::string& address)
{
    const std::vector<std::string> parts = config::Split(address, ':');
    const std::optional<int32_t> port = parts.size() > 1 ? config::ReadInt(parts[1]) : std::nullopt;
    if (!port) return {};
    return HostAndPort{parts[0], *port};
}

void GameLobbyManager::InitLobbyData(const LobbyLoginRep::Data& data)
{
    SessionId = data._sessionId;
    _lastLogin = Clock::RealNow();
    ServerClock::Set(data.serverTimeWithTimeZone);
    ServerTimeOffsetHours = data.serverTimeOffsetHours;

    EnterBattleData->gangId = data.gangId;
    EnterBattleData->_gangName = data._gangName;
    EnterBattleData->_badgeId = data._badgeId;
    EnterBattleData->contribution = data.contribution;
    EnterBattleData->lobbyRoleLevel = data.level;
    EnterBattleData->_userName = data._roleName;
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

// --- Into the lobby

void GameLobbyManager::MakeMainScreen()
{
    _panelGameLobby =
        UIManager::Instance()->AddSceneUI("PanelGameLobby", {}, ui::Host::Space::Screen).As<LobbyScreen>();
    ShowMainUI(false);
}

void GameLobbyManager::ShowLobby()
{
    if (GameDataManager::IsInBattle()) {
        UIManager::Instance()->BeginWaiting(UIWaitingEndType::Login);
        return HandleMeetBattle(true, GameDataManager::BattleInstanceId());
    }
    MakeMainScreen();
    AccountManager::Instance()->OnLobbyLoginSucess();
    _lobbySyncPool.Stop();
    _lobbySyncPool = StartRoutine(SyncPool());
    Monitor::CalibrateTime();
    if (BackFromeBattle) return OnEnterGameClick();

    const bool learnsToPlay = _isNewRole && IsNewRookie() && RoleData->teachBattle.battleId > 0;
    const auto start = UIManager::Instance()->AddPopupPanel<PanelEnterGameMain>();
    if (start) start->SetData([this] { OnEnterGameClick(); }, learnsToPlay);
    if (learnsToPlay) Owner().Add("AutoEnterBattle");
}

void GameLobbyManager::OnEnterGameClick()
{
    IsLoginLobbySuccess = true;
    ShowMainUI(true);
    UIManager::Instance()->HideLoadingBkg();
    Monitor::EnterLobby();
    DeepLinkManager::Instance()->AskPlayer();
}

void GameLobbyManager::ChangeRoleName(const std::string& name)
{
    RoleData->_roleName = name;
    EnterBattleData->_userName = name;
    OnChangeRoleName.Raise();
    if (_panelGameLobby) _panelGameLobby->UpdateRoleInfo();
}

void GameLobbyManager::RequestSynRoleInfo()
{
    LobbyRequest<LobbySynRoleInfoReq>();
}

// --- Results, and the end of a session

void GameLobbyManager::OnLobbyRequestRes(const LobbyRequestRes::Data& result)
{
    if (result.reqType != LobbySaveLanguageReq::PROTOCOL_TYPE) UIManager::Instance()->EndWaiting();
    if (result.ret == 0 || result.reqType != LobbyHandleMeetBattleReq::PROTOCOL_TYPE) return;
    if (!GameDataManager::IsInBattle()) return;
    // The battle in which the client was stopped is over.
    engine::Log::Warning("LobbyHandleMeetBattleReq return error id{}", result.ret);
    GameDataManager::SetIsInBattle(false);
    Logo::Reload();
}

void GameLobbyManager::ReLoginForError(const std::string& code)
{
    ResourceLoader::SendErrorReport(3, code);
    Logo::Reload(Localization::Get("ERROR"), Localization::Get(code), Localization::Get("CONNECTING_AGAIN"));
}

void GameLobbyManager::OnPaused(bool paused)
{
    if (!paused && !IsLogined() && RoleId() > 0) RequestLogin(RoleId(), {});
}
