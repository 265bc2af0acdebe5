/*
 * Keeps the chat connected for the role that is logged in, and links the chat service to channels,
 * groups, bans and the panel. OnLoginOk makes the service and logs in; the answer in OnLogin marks
 * the connection, and only then does Update hand the service to the channels, whose rooms report
 * back through OnRoomJoined. Update also drives the service, retries a lost connection and logs
 * out once _friends is empty. Starting a private chat or leaving a channel needs a connection.
 */
#include "client/chat/ChatManager.h"

#include "client/chat/ChatLimits.h"
#include "client/chat/PanelChat.h"
#include "client/chat/friends/FriendsManager.h"
#include "client/core/CommonConfig.h"
#include "client/core/Manager.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/session/battlefield/BattleKinds.h"
#include "client/session/player/AfterLogin.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "config/tables/Lists.h"
#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/device/Device.h"

static constexpr double ReconnectSeconds = 30;

// Instance runs first and drops the manager of another role, so OnLoginOk meets either the same
// role or a _roleId of 0.
static const AfterLogin loggedIn([] { ChatManager::Instance()->OnLoginOk(Session::RoleData->_addressChatServer); });

Ref<ChatManager> ChatManager::Instance()
{
    static Ref<ChatManager> instance;
    // What was said stays for a role that comes back. Another one begins anew.
    if (instance && instance->_roleId > 0 && instance->_roleId != Session::RoleId()) instance->Owner().Destroy();
    return GameUtils::AddManager(instance);
}

void ChatManager::OnCreate()
{
    using Self = ChatManager;
    _bans = Owner().Add<ChatBans>();
    SocketWorker::AddProtListener<LobbySynRoleInfoRep>(this, &Self::OnLobbySynRoleInfoRep);
    SocketWorker::AddProtListener<LobbySendBirdUpadateNameRep>(this, &Self::OnLobbySendBirdUpadateNameRep);
    SocketWorker::AddProtListener<EnterBattleFromLobbyRep>(this, &Self::OnEnterBattleFromLobbyRep);
    SocketWorker::AddProtListener<LobbyReduceMyHornRep>(this, &Self::OnLobbyReduceMyHornRep);
    SocketWorker::AddProtListener<LobbyFriendListRes>(this, &Self::OnLobbyFriendListRes);
    Device::Paused().Add(this, &Self::OnPaused);
}

const std::string& ChatManager::RoleName()
{
    return Session::EnterBattleData->_userName;
}

void ChatManager::OnRoleNameChanged(const std::string& name)
{
    Session::EnterBattleData->_userName = name;
}

int64_t ChatManager::GetGangID()
{
    return GameUtils::GangId();
}

// --- The service

void ChatManager::OnLoginOk(const std::string& appID)
{
    if (_roleId == 0) {
        _roleId = Session::RoleId();
        _channels.Begin();
    }
    // Back from a battle the connection is still there.
    if (!std::exchange(_friends, FriendsManager::Instance())) {
        // A new connection may bring private chats of blocked players again, so the next friend
        // list has to be checked once more.
        _knowsBlocked = false;
        Init(appID);
        ConnectChatServer();
    }
    _bans->RequestSelectDisableChat();
}

void ChatManager::Init(const std::string& appId)
{
    const std::vector<std::string> parts = config::Split(appId, '@');
    // With fewer than two parts around '@' no service is made, which is why ConnectChatServer,
    // LogOut and Update test _service first.
    if (parts.size() < 2) return Log::Warning("Chat app id is null");
    _service = ChatService::Make();
    _messageStatus.clear(); // it counts requests from 1 again
    _service->onLogin.Add(this, &ChatManager::OnLogin);
    _service->onLogout.Add(this, &ChatManager::OnLogout);
    _service->onJoined.Add(this, &ChatManager::OnRoomJoined);
    _service->onLeft.Add(this, &ChatManager::OnRoomLeft);
    _service->onSent.Add(this, &ChatManager::OnSent);
    _service->onMessage.Add(this, &ChatManager::OnMessage);
    _service->onHistory.Add(this, &ChatManager::OnHistory);
    _service->onContacts.Add(this, &ChatManager::OnContacts);
    _service->onProfile.Add(this, &ChatManager::OnProfile);
    _service->onBans.Add(_bans.Get(), &ChatBans::OnBans);
    _service->Init(parts[0], parts[1]);
}

void ChatManager::ConnectChatServer()
{
    if (!_service) return;
    // Set before the attempt, so that a failed one also waits out ReconnectSeconds before Update
    // tries again.
    _lastConnectTime = Clock::Now();
    const int32_t result = _service->LogIn(std::to_string(_roleId), CommonConfig::Instance().Get("chatPassword", ""));
    // The session that is still there is ended; a later attempt from Update logs in anew.
    if (result == ChatService::AlreadyLoggedIn) LogOut();
}

void ChatManager::LogOut()
{
    if (_service) _service->LogOut();
}

void ChatManager::OnLogin(int32_t result, const std::string& user)
{
    constexpr double BansSeconds = 300;
    constexpr int64_t Month = 30 * 24 * 3600;
    // A refused login, or an answer for another role, leaves the connection state as it was.
    if (result != ChatService::Done || user != std::to_string(Session::RoleId())) return;
    SetConnected(true);
    // Every room is joined again, and tells what was said meanwhile.
    _channels.OnLogin();
    // The timer of an earlier login is stopped first, or both could go on asking for bans.
    _bansTimer.Stop();
    _bansTimer = Every(0, BansSeconds, [this] { _service->QueryBans(); });
    _service->QueryProfile(user);
    // ForgetBefore gets seconds, while ServerClock counts milliseconds; the month is 2,592,000
    // seconds.
    _service->ForgetBefore(ServerClock::Now() / 1000 - Month);
    _service->QueryContacts();
}

void ChatManager::SetConnected(bool isConnected)
{
    if (std::exchange(_isConnect, isConnected) != isConnected) onConnectionChanged.Raise();
}

void ChatManager::OnPaused(bool paused)
{
    if (_service) _service->SetPaused(paused);
}

bool ChatManager::CheckIsConnected() const
{
    // The player is told here, so callers can just stop on false.
    if (!_isConnect) Tell("CHAT_CONNECTING");
    return _isConnect;
}

// --- Each frame

void ChatManager::Update()
{
    if (_service) _service->Update();
    // The service has been updated above even without _friends, so a logout begun here can still
    // run its course.
    if (!_friends) return _isConnect ? LogOut() : void();
    _channels.Follow(_isConnect ? _service.get() : nullptr);
    RequestRoleInfo();
    // Two devices with one account would throw each other out without end.
    if (!_isConnect && Clock::Now() - _lastConnectTime > ReconnectSeconds) ConnectChatServer();
    _groups.HandleCmdMessage();
}

// The alliance is known on one side only: the lobby tells more.
void ChatManager::RequestRoleInfo()
{
    const auto& entry = *Session::EnterBattleData;
    // On the battlefield, the player has an alliance that the entry data lacks. In the lobby, the
    // entry data has the alliance's number but not its name.
    const bool isMissing = PlayerManager::Instance() ? PlayerManager::MainPlayer()._ganId > 0 && entry.gangId < 1
                                                     : entry.gangId > 0 && entry._gangName.empty();
    // The flag stays set until 3 seconds after the reply, though this runs each frame. If the data
    // is still missing then, the lobby is asked again.
    if (!isMissing || !Session::IsLogined() || _isReqRoleInfo) return;
    _isReqRoleInfo = true;
    LobbyRequest<LobbySynRoleInfoReq>();
}

void ChatManager::OnLobbySynRoleInfoRep(const LobbySynRoleInfoRep::Data&)
{
    constexpr double PauseSeconds = 3;
    After(PauseSeconds, [this] { _isReqRoleInfo = false; });
}

// --- Rooms

// What was said before is not new.
void ChatManager::OnRoomJoined(int32_t result, const std::string& room)
{
    // A room's name is the channel id in decimal. The channel may be gone by the time the answer
    // comes.
    const auto channel = _channels.GetChannel(std::atoll(room.c_str()));
    if (result != ChatService::Done || !channel) return;
    // Stands before the history check so that groups hear of each join, also after a reconnection.
    if (channel->chanelType == CHAT_CHANNEL_SMALL_GROUP) _groups.OnGroupJoined(channel);
    if (channel->isLoadHistory) return;
    channel->isLoadHistory = true;
    // The known time moves up to now before the history is asked for, so that its messages don't
    // count as new.
    _channels.UpdateMessageTimestamp(channel->channelId, ServerClock::Now());
    _service->QueryHistory(ChatService::Type::Room, room, MAX_HISTORY_NUM);
}

void ChatManager::OnRoomLeft(int32_t result, const std::string& room)
{
    // Tested by the range of the number, not by the channel: LeaveChannel deletes the tab without
    // waiting for this answer.
    if (result == ChatService::Done && ChatLimits::IsGroupId(std::atoll(room.c_str()))) _groups.OnGroupLeft();
}

void ChatManager::OnLobbySendBirdUpadateNameRep(const LobbySendBirdUpadateNameRep::Data& reply)
{
    if (reply.retCode == 0) _channels.onChannelsChanged.Raise();
}

void ChatManager::OnProfile(const std::string& user, const ChatService::Profile& profile)
{
    if (user == std::to_string(Session::RoleId())) _groups.OnProfile(profile);
}

void ChatManager::SetProfile(const ChatService::Profile& profile)
{
    if (_service) _service->SetProfile(profile);
}

// --- Private chats

void ChatManager::ChatPrivate(const std::string& targetRoleName, int64_t targetRoleId)
{
    // A negative id means that only the name is known, and the lobby is asked for the id.
    if (targetRoleId >= 0) return StartPrivateMessage(targetRoleId, targetRoleName);
    Ask<LobbyGetRoleBaseInfoByNameReq, LobbyGetRoleBaseInfoByNameRep>(
        this, {._roleName = targetRoleName}, [this, targetRoleName](const auto& reply) {
            constexpr int32_t IsBlockedThere = 221;
            if (reply.isInBlackList) return ErrCodeManager::ShowServerError(IsBlockedThere);
            StartPrivateMessage(reply.targetRoleId, targetRoleName);
        });
}

void ChatManager::StartPrivateMessage(int64_t user, const std::string& roleName)
{
    constexpr int32_t IsBlockedHere = 225;
    if (FriendsManager::Instance()->IsInBlack(user)) return ErrCodeManager::ShowServerError(IsBlockedHere);
    if (!CheckIsConnected()) return;
    // A private channel's id is the other role's id. The channel has to be added before it can
    // become the current one.
    _channels.AddChannel(
        Share(ChannelInfoBean{.channelId = user, .channelName = roleName, .chanelType = CHAT_CHANNEL_PRIVATE}), false);
    _channels.SetCurChannelID(user);
    OpenChat();
}

// What blocked players wrote while the role was away may come before the lobby tells who they are.
void ChatManager::OnLobbyFriendListRes(const LobbyFriendListRes::Data& reply)
{
    // Only the first list after OnLoginOk has set up the chat counts; later ones delete no tabs.
    if (std::exchange(_knowsBlocked, true)) return;
    for (const auto& blocked : reply.blackList)
        if (_channels.CheckIsPrivateChannel(blocked->roleId)) _channels.DeleteTab(blocked->roleId);
}

bool ChatManager::LeaveChannel(int64_t channelId)
{
    const auto channel = _channels.GetChannel(channelId);
    // The service may have to be told, so without a connection nothing changes and the tab stays.
    if (!channel || !CheckIsConnected()) return false;
    if (channel->chanelType == CHAT_CHANNEL_SMALL_GROUP) _groups.QuitGroup(channel);
    if (channel->chanelType == CHAT_CHANNEL_PRIVATE) _service->ForgetContact(std::to_string(channelId));
    _channels.DeleteTab(channelId);
    return true;
}

// --- Views

void ChatManager::OpenChat(std::function<void()> closeAction, const std::string& message,
                           const std::string& sendMessage)
{
    // A panel that is already open is lifted above the highest order instead of being made twice,
    // and takes the new data below.
    if (!_panelChat)
        _panelChat = UIManager::Instance()->AddPopupPanel<PanelChat>();
    else
        _panelChat->Owner().Get<ui::Host>()->SetOrder(UIManager::Instance()->GetMaxOrder() + 1);
    if (_panelChat) _panelChat->SetData(std::move(closeAction), message, sendMessage);
}
