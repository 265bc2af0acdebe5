#include "client/chat/ChatManager.h"

#include "client/chat/ChatLimits.h"
#include "client/chat/PanelChat.h"
#include "client/core/CommonConfig.h"
#include "client/core/Manager.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/session/battlefield/BattleKinds.h"
#include "client/session/login/LobbySession.h"
#include "client/session/player/AfterLogin.h"
#include "client/session/player/LobbyRequest.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/PlayerState.h"
#include "config/tables/Lists.h"
#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/device/Device.h"

#include <algorithm>
#include <limits>

static constexpr double ReconnectSeconds = 30;
static constexpr int64_t FirstOrder = std::numeric_limits<int64_t>::max();
static constexpr int64_t NoChannel = std::numeric_limits<int64_t>::max();

static const AfterLogin loggedIn([] { ChatManager::Instance()->OnLoginOk(Session::RoleData->_addressChatServer); });

Ref<ChatManager> ChatManager::Instance()
{
    static Ref<ChatManager> instance;
    return GameUtils::AddManager(instance);
}

void ChatManager::OnCreate()
{
    using Self = ChatManager;
    SocketWorker::AddProtListener<LobbyGetRoleBaseInfoByNameRep>(this, &Self::OnLobbyGetRoleBaseInfoByNameRep);
    SocketWorker::AddProtListener<LobbySynRoleInfoRep>(this, &Self::OnLobbySynRoleInfoRep);
    SocketWorker::AddProtListener<LobbySendBirdUpadateNameRep>(this, &Self::OnLobbySendBirdUpadateNameRep);
    SocketWorker::AddProtListener<LobbySynPoolRep>(this, &Self::OnLobbySynPoolRep);
    SocketWorker::AddProtListener<LobbySelectDisableChatRep>(this, &Self::OnLobbySelectDisableChatRep);
    SocketWorker::AddProtListener<EnterBattleFromLobbyRep>(this, &Self::OnEnterBattleFromLobbyRep);
    SocketWorker::AddProtListener<LobbyReduceMyHornRep>(this, &Self::OnLobbyReduceMyHornRep);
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

int64_t ChatManager::RoleId()
{
    return Session::RoleId();
}

int64_t ChatManager::GetGangID()
{
    return PlayerManager::Instance() ? PlayerManager::MainPlayer()._ganId : Session::EnterBattleData->gangId;
}

// --- The service

void ChatManager::OnLoginOk(const std::string& appID)
{
    _isLogin = true;
    Init(appID);
    if (_roleId != RoleId()) {
        Reset();
        _roleId = RoleId();
        InitDefaultChannel();
    }
    if (!LobbySession::BackFromeBattle) {
        _isConnect = false;
        ConnectChatServer();
    }
    RequestSelectDisableChat();
}

void ChatManager::Init(const std::string& appId)
{
    const std::vector<std::string> parts = config::Split(appId, '@');
    if (parts.size() < 2) return Log::Warning("Chat app id is null");
    if (service) return;
    service = ChatService::Make();
    service->onLogin.Add(this, &ChatManager::OnLogin);
    service->onLogout.Add(this, &ChatManager::OnLogout);
    service->onJoined.Add(this, &ChatManager::OnRoomJoined);
    service->onLeft.Add(this, &ChatManager::OnRoomLeft);
    service->onSent.Add(this, &ChatManager::OnSent);
    service->onMessage.Add(this, &ChatManager::OnMessage);
    service->onHistory.Add(this, &ChatManager::OnHistory);
    service->onContacts.Add(this, &ChatManager::OnContacts);
    service->onProfile.Add(this, &ChatManager::OnProfile);
    service->onBans.Add(this, &ChatManager::OnBans);
    service->Init(parts[0], parts[1]);
}

void ChatManager::ConnectChatServer()
{
    if (!service) return;
    _lastConnectTime = Clock::Now();
    const int32_t result = service->LogIn(std::to_string(_roleId), CommonConfig::Instance().Get("chatPassword", ""));
    // The logout logs in again.
    if (result == ChatService::AlreadyLoggedIn) LogOut();
}

void ChatManager::LogOut()
{
    if (service) service->LogOut();
}

void ChatManager::ReLogin()
{
    if (LobbySession::BackFromeBattle) return;
    _isLogin = false;
    LogOut();
}

void ChatManager::OnLogin(int32_t result, const std::string& user)
{
    constexpr double BansSeconds = 300;
    constexpr int64_t Month = 30 * 24 * 3600;
    if (result != ChatService::Done || user != std::to_string(RoleId())) return;
    _isConnect = true;
    // Every room is joined again, and tells what was said meanwhile.
    joined.clear();
    for (const auto& [id, channel] : _channelInfos)
        channel->isLoadHistory = false;
    bansTimer.Stop();
    bansTimer = Every(0, BansSeconds, [this] { service->QueryBans(); });
    service->QueryProfile(user);
    service->ForgetBefore(ServerClock::Now() / 1000 - Month);
    service->QueryContacts();
}

void ChatManager::OnLogout()
{
    _isConnect = false;
    _messageStatus.clear();
    if (_isLogin && RoleId() == _roleId) ConnectChatServer();
}

void ChatManager::OnPaused(bool paused)
{
    if (service) service->SetPaused(paused);
}

void ChatManager::Reset()
{
    _messageStatus.clear();
    _userInfo = {};
    _isConnect = false;
    store.Clear();
    _hasNewMsg.clear();
    _maxTImeMap.clear();
    _cmdMsgs.clear();
    _lastChatTime = 0;
    _lastChatMsg.clear();
    _curChannelId = -1;
    _channelInfos.clear();
    joined.clear();
    PanelChat::Reset();
}

void ChatManager::InitDefaultChannel()
{
    AddChannel(LOBBY_CHANNEL_ID, CHAT_CHANNEL_LOBBY, 0);
    AddChannel(GANG_CHANNEL_ID, CHAT_CHANNEL_GANG, Session::EnterBattleData->gangId);
    AddChannel(GANG2_CHANNEL_ID, CHAT_CHANNEL_GANG2, -1);
    ResetChannel(false, true);
}

// --- Each frame

void ChatManager::Update()
{
    if (service) service->Update();
    if (_roleId == 0) return;
    FollowScene();
    ShowWaiting();
    RequestRoleInfo();
    if (_isConnect) {
        _lastConnectTime = Clock::Now();
        FollowGangs();
        JoinRooms();
    } else if (_openUICount > 0 && _isLogin && Clock::Now() - _lastConnectTime > ReconnectSeconds) {
        ConnectChatServer();
    }
    HandleCmdMessage();
}

void ChatManager::FollowScene()
{
    const Ref<Component> current = Session::Battle ? Session::Battle : Session::Lobby;
    if (!current || scene == current) return;
    scene = current;
    ResetChannel(false, true);
}

void ChatManager::ShowWaiting()
{
    const bool waits = _openUICount > 0 && service && !_isConnect;
    if (waits == _isShowWaiting) return;
    _isShowWaiting = waits;
    if (waits)
        UIManager::Instance()->BeginWaiting();
    else
        UIManager::Instance()->EndWaiting();
}

// The alliance is known on one side only: the lobby tells more.
void ChatManager::RequestRoleInfo()
{
    constexpr double AnswerSeconds = 30;
    const auto& entry = *Session::EnterBattleData;
    const bool isMissing = PlayerManager::Instance() ? PlayerManager::MainPlayer()._ganId > 0 && entry.gangId < 1
                                                     : entry.gangId > 0 && entry._gangName.empty();
    if (!isMissing || !Session::IsLogined() || _isReqRoleInfo.IsRunning()) return;
    _isReqRoleInfo = After(AnswerSeconds, [] {});
    LobbyRequest<LobbySynRoleInfoReq>();
}

void ChatManager::OnLobbySynRoleInfoRep(const LobbySynRoleInfoRep::Data&)
{
    constexpr double PauseSeconds = 3;
    _isReqRoleInfo.Stop();
    _isReqRoleInfo = After(PauseSeconds, [] {});
}

// --- Channels

static const char* NameOf(ChatChannel kind)
{
    static constexpr const char* names[] = {"CHAT_CHANNEL_LOBBY", "CHAT_CHANNEL_BATTLE",  "CHAT_CHANNEL_GANG",
                                            "CHAT_CHANNEL_GANG2", "CHAT_CHANNEL_PRIVATE", "CHAT_CHANNEL_SMALL_GROUP",
                                            "CHAT_CHANNEL_ROOM",  "CHAT_CHANNEL_SYSTEM"};
    return names[kind];
}

static bool IsSingle(ChatChannel kind)
{
    return kind == CHAT_CHANNEL_BATTLE || kind == CHAT_CHANNEL_GANG || kind == CHAT_CHANNEL_GANG2 ||
           kind == CHAT_CHANNEL_ROOM;
}

ChatManager::Channel ChatManager::FindKind(ChatChannel kind) const
{
    const auto found =
        std::ranges::find_if(_channelInfos, [&](const auto& each) { return each.second->chanelType == kind; });
    return found == _channelInfos.end() ? Channel() : found->second;
}

ChatManager::Channel ChatManager::AddChannel(int64_t id, ChatChannel kind, int64_t userID)
{
    if (const Channel old = IsSingle(kind) ? FindKind(kind) : Channel(); old && old->channelId != id) {
        LeaveRoom(old->channelId);
        _channelInfos.erase(old->channelId);
    }
    return _channelInfos[id] = Share(ChannelInfoBean{.channelId = id,
                                                     .channelName = Localization::Get(NameOf(kind)),
                                                     .chanelType = kind,
                                                     .orderId = FirstOrder - kind,
                                                     .manageID = userID});
}

void ChatManager::AddChannel(const Channel& bean, bool isInit)
{
    if (isInit) bean->isLoadHistory = false;
    _channelInfos[bean->channelId] = bean;
    ResetTabs();
}

void ChatManager::AddSystemChannel()
{
    AddChannel(SYSTEM_CHANNEL_ID, CHAT_CHANNEL_SYSTEM, 2)->orderId = FirstOrder - 4;
}

void ChatManager::DeleteTab(int64_t channelId)
{
    _channelInfos.erase(channelId);
    if (_curChannelId == channelId) ResetChannel(false, true);
}

void ChatManager::LeaveChannel(int64_t channelId)
{
    if (!GetChannel(channelId)) return;
    LeaveRoom(channelId);
    DeleteGroup(channelId);
}

void ChatManager::LeaveRoom(int64_t channelId)
{
    if (joined.erase(channelId) > 0) service->LeaveRoom(std::to_string(channelId));
}

void ChatManager::ResetTabs()
{
    if (_panelChat) _panelChat->InitTabs(GetSortChannelInfoList());
}

std::vector<ChatManager::Channel> ChatManager::GetSortChannelInfoList() const
{
    std::vector<Channel> channels;
    for (const auto& [id, channel] : _channelInfos) {
        const ChatChannel kind = channel->chanelType;
        const bool isOfBattle = kind == CHAT_CHANNEL_BATTLE || kind == CHAT_CHANNEL_GANG2;
        if (kind != CHAT_CHANNEL_ROOM && !(isOfBattle && GameUtils::IsInLobby())) channels.push_back(channel);
    }
    std::ranges::stable_sort(channels, std::ranges::greater(), [](const Channel& each) { return each->orderId; });
    return channels;
}

ChatManager::Channel ChatManager::GetChannel(int64_t channelId) const
{
    const Channel* channel = _channelInfos.Get(channelId);
    return channel ? *channel : Channel();
}

ChatChannel ChatManager::GetChannelType(int64_t channelId) const
{
    const Channel channel = GetChannel(channelId);
    return channel ? channel->chanelType : ChatChannel::End;
}

std::string ChatManager::GetTabName(int64_t channelId) const
{
    const Channel channel = GetChannel(channelId);
    return channel ? channel->channelName : "";
}

bool ChatManager::CheckChannelEnable(int64_t channelId) const
{
    const auto& entry = *Session::EnterBattleData;
    switch (GetChannelType(channelId)) {
    case CHAT_CHANNEL_BATTLE:
        return !GameUtils::IsInLobby() && channelId == BATTLE_CHANNEL_ID + entry.id;
    case CHAT_CHANNEL_GANG:
        return entry.gangId > 0 && channelId == entry.gangId;
    case CHAT_CHANNEL_GANG2:
        return !GameUtils::IsInLobby() && PlayerManager::Instance() && PlayerManager::MainPlayer()._ganId == channelId;
    case CHAT_CHANNEL_ROOM:
        return !GameUtils::IsInBattle() && RoomID > 0 && channelId == ROOM_CHANNEL_ID + RoomID;
    case ChatChannel::End:
        return false;
    default:
        return true;
    }
}

void ChatManager::SetCurChannelID(int64_t channelId)
{
    if (_isConnect) UpdateMsg(channelId);
    if (_curChannelId != channelId) {
        _curChannelId = channelId;
        onCurChannelChanged.Raise(channelId);
    }
    SetMsgRead(channelId);
}

void ChatManager::ResetChannel(bool forceReset, bool isNeedCheckEnable)
{
    const ChatChannel kind = GetChannelType(_curChannelId);
    if (kind == CHAT_CHANNEL_ROOM) return;
    const bool isOver = GameUtils::IsInLobby() && (kind == CHAT_CHANNEL_BATTLE || kind == CHAT_CHANNEL_GANG2);
    if (kind != ChatChannel::End && !forceReset && !isOver) return;
    if (!GameUtils::IsInBattle())
        SetCurChannelID(GetChannelId(CHAT_CHANNEL_LOBBY, true));
    else if (BattleKinds::IsInGangBattle())
        SetCurChannelID(GetChannelId(CHAT_CHANNEL_GANG2, isNeedCheckEnable));
    else
        SetCurChannelID(GetChannelId(CHAT_CHANNEL_BATTLE, true));
}

int64_t ChatManager::GetChannelId(ChatChannel kind, bool isNeedCheckEnable) const
{
    if (kind == CHAT_CHANNEL_GANG2 && !FindKind(kind)) kind = CHAT_CHANNEL_GANG;
    for (const auto& [id, channel] : _channelInfos)
        if (channel->chanelType == kind && (!isNeedCheckEnable || CheckChannelEnable(id))) return id;
    const Channel first = FindKind(kind);
    return first ? first->channelId : NoChannel;
}

// --- Rooms that come and go

void ChatManager::FollowGangs()
{
    FollowGang(CHAT_CHANNEL_GANG, Session::EnterBattleData->gangId, GANG_CHANNEL_ID);
    if (PlayerManager::Instance() && PlayerManager::MainPlayer()._id > 0)
        FollowGang(CHAT_CHANNEL_GANG2, PlayerManager::MainPlayer()._ganId, GANG2_CHANNEL_ID);
}

void ChatManager::FollowGang(ChatChannel kind, int64_t gangId, int64_t placeholder)
{
    const int64_t wanted = gangId > 0 ? gangId : placeholder;
    const Channel old = FindKind(kind);
    if (old ? old->channelId == wanted : bool(GetChannel(wanted))) return;
    const bool isCurrent = old && old->channelId == _curChannelId;
    // On the battlefield the alliance can be the one of the lobby: one channel is enough, which stays in the lobby.
    if (kind == CHAT_CHANNEL_GANG2 && GetChannel(wanted)) {
        LeaveRoom(old->channelId);
        _channelInfos.erase(old->channelId);
    } else {
        AddChannel(wanted, kind, gangId);
    }
    if (isCurrent) SetCurChannelID(wanted);
    ResetTabs();
}

static bool HasRoom(const ChannelInfoBean& channel)
{
    return channel.chanelType != CHAT_CHANNEL_PRIVATE && channel.chanelType != CHAT_CHANNEL_SYSTEM &&
           channel.channelId != ChatManager::GANG_CHANNEL_ID && channel.channelId != ChatManager::GANG2_CHANNEL_ID;
}

void ChatManager::JoinRooms()
{
    for (const auto& [id, channel] : _channelInfos)
        if (HasRoom(*channel) && joined.insert(id).second) service->JoinRoom(std::to_string(id));
}

// What was said before is not new.
void ChatManager::OnRoomJoined(int32_t result, const std::string& room)
{
    const Channel channel = GetChannel(std::atoll(room.c_str()));
    if (result != ChatService::Done || !channel) return;
    if (channel->chanelType == CHAT_CHANNEL_SMALL_GROUP) OnGroupJoined(channel);
    if (channel->isLoadHistory) return;
    channel->isLoadHistory = true;
    UpdateMessageTimestamp(channel->channelId, ServerClock::Now());
    service->QueryHistory(ChatService::Type::Room, room, MAX_HISTORY_NUM);
}

void ChatManager::OnRoomLeft(int32_t result, const std::string& room)
{
    if (result != ChatService::Done || !ChatLimits::IsGroupId(std::atoll(room.c_str()))) return;
    UpdateUserInfo();
    SaveLocalChannelMembers();
}

void ChatManager::OnEnterBattleFromLobbyRep(const EnterBattleFromLobbyRep::Data&)
{
    AddChannel(BATTLE_CHANNEL_ID + Session::EnterBattleData->id, CHAT_CHANNEL_BATTLE, -1);
    ResetChannel(false, true);
    ResetTabs();
}

int64_t ChatManager::JoinRoomChannel(int64_t roomId)
{
    RoomID = roomId;
    if (const int64_t id = ROOM_CHANNEL_ID + roomId; GetChannel(id)) return id;
    return AddChannel(ROOM_CHANNEL_ID + roomId, CHAT_CHANNEL_ROOM, -1)->channelId;
}

void ChatManager::LeaveRoomChannel()
{
    RoomID = 0;
    if (const Channel room = FindKind(CHAT_CHANNEL_ROOM)) LeaveChannel(room->channelId);
}

void ChatManager::OnLobbySendBirdUpadateNameRep(const LobbySendBirdUpadateNameRep::Data& reply)
{
    if (reply.retCode == 0) ResetTabs();
}

// --- Views

void ChatManager::OnUIOpen()
{
    _openUICount++;
}

void ChatManager::OnUIClose()
{
    _openUICount = std::max(_openUICount - 1, 0);
}

void ChatManager::OpenChat(std::function<void()> closeAction, const std::string& message,
                           const std::string& sendMessage)
{
    if (!_panelChat)
        _panelChat = UIManager::Instance()->AddPopupPanel<PanelChat>();
    else
        _panelChat->Owner().Get<ui::Host>()->SetOrder(UIManager::Instance()->GetMaxOrder() + 1);
    if (_panelChat) _panelChat->SetData(std::move(closeAction), message, sendMessage);
}
