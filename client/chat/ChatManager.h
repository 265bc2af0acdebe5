#pragma once

#include "client/chat/ChatChannel.h"
#include "client/chat/ChatCmdMessage.h"
#include "client/chat/ChatStore.h"
#include "client/chat/service/ChatService.h"
#include "client/core/time/ServerClock.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "protocol/codec/Map.h"
#include "protocol/messages/lobby/chat.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/login.h"
#include "protocol/messages/lobby/role.h"
#include "protocol/messages/ls/role.h"

#include <deque>
#include <map>
#include <set>

class PanelChat;
namespace ui {
class RichText;
}

enum ChatContentType : int32_t { Normal = 1, Position = 2, System = 3, Command = 4, GangMarking = 5 };

// The player's chat: one channel for the world, for each battle, alliance, room and group, and for each role that the
// player talks to. It runs over an instant-message service and lives as long as the client.
class ChatManager : public Component {
public:
    static constexpr int32_t MAX_HISTORY_NUM = 20;      // messages of a room that was joined
    static constexpr int32_t MAX_ALL_HISTORY_NUM = 100; // of a private chat
    static constexpr int32_t MAX_GOURP_CHANNEL = 40;    // private chats and groups together
    static constexpr double CHAT_INTERVAL = 5;          // seconds before the same text may be sent again
    static constexpr size_t MAX_SEND_MEMBER = 25;       // of a group, in one command

    // A channel's id is also the name of its room. Battles, rooms and groups add their number to the base.
    static constexpr int64_t LOBBY_CHANNEL_ID = int64_t{1} << 62;
    static constexpr int64_t GANG_CHANNEL_ID = int64_t{1} << 61;  // without an alliance in the lobby
    static constexpr int64_t GANG2_CHANNEL_ID = int64_t{1} << 60; // without one on the battlefield
    static constexpr int64_t BATTLE_CHANNEL_ID = int64_t{1} << 59;
    static constexpr int64_t ROOM_CHANNEL_ID = int64_t{1} << 58;
    static constexpr int64_t GROUP_CHANNEL_ID = int64_t{1} << 57;
    static constexpr int64_t SYSTEM_CHANNEL_ID = int64_t{1} << 56;

    using Messages = ChatStore::Messages;
    using Channel = Shared<ChannelInfoBean>;

    static Ref<ChatManager> Instance();

    // --- Connection and scenes

    // After each login to the lobby, with key and secret of the message service, joined by "@".
    void OnLoginOk(const std::string& appID);
    void LogOut();
    void ReLogin();
    bool IsConnected() const { return _isConnect; }
    // Server time in milliseconds since 1970 (UTC).
    static int64_t GetNowTimeMilliseconds() { return ServerClock::Now(); }
    static const std::string& RoleName();
    static void OnRoleNameChanged(const std::string& name);
    static int64_t RoleId();
    // The alliance on the battlefield, in a battle; else the lobby's.
    static int64_t GetGangID();

    // --- Channels

    Channel AddChannel(int64_t id, ChatChannel channel, int64_t userID);
    void AddChannel(const Channel& bean, bool isInit);
    void AddSystemChannel();
    void DeleteTab(int64_t channelId);
    void LeaveChannel(int64_t channelId);
    void ResetTabs();
    // As tabs show them.
    std::vector<Channel> GetSortChannelInfoList() const;
    // None when the player has no such channel.
    Channel GetChannel(int64_t channelId) const;
    ChatChannel GetChannelType(int64_t channelId) const;
    bool CheckChannelType(ChatChannel channel, int64_t channelId) const { return GetChannelType(channelId) == channel; }
    bool CheckIsPrivateChannel(int64_t channelId) const { return CheckChannelType(CHAT_CHANNEL_PRIVATE, channelId); }
    std::string GetTabName(int64_t channelId) const;

    int64_t CurChannelID() const { return _curChannelId; }
    void SetCurChannelID(int64_t channelId);
    void ResetChannel(bool forceReset, bool isNeedCheckEnable);
    // The largest number when there is none of that kind.
    int64_t GetChannelId(ChatChannel channel, bool isNeedCheckEnable) const;
    bool CheckCurrentChannel(ChatChannel channel) const { return CheckChannelType(channel, _curChannelId); }
    // The player can write there now.
    bool CheckChannelEnable(int64_t channelId) const;

    // Of the lobby's room in which the player waits for a battle. Gives the channel.
    int64_t JoinRoomChannel(int64_t roomId);
    void LeaveRoomChannel();

    Event<int64_t> onCurChannelChanged;

    // --- Messages

    static bool IsOwn(const RecvMessageBean& message) { return message.fromRoleId == RoleId(); }
    // Nobody's words but the game's.
    static bool IsOfSystem(const RecvMessageBean& message) { return message.fromRoleId == 0; }
    // Not the same text again at once.
    bool CanSendMsgNow(const std::string& content) const;
    // False when it was refused: the player has been told why.
    bool SendChatMsg(int64_t channelId, const std::string& toRoleName, ChatContentType msgType,
                     const std::string& content, bool needCheck);
    void AddSendData(int64_t channelId, const Shared<RecvMessageBean>& data);
    const Messages& GetChannelData(int64_t channelId) const { return store.Get(channelId); }
    // The newest, the oldest of them first.
    Messages GetLatestMsg(int64_t channelId, size_t needCount) const;

    // What is new in a channel; or everything, when more has changed.
    Event<int64_t, const Messages&> onReceiveMsg;
    Event<const Shared<RecvMessageBean>&> onConfirmed; // an own message has arrived
    Event<int64_t, bool> onHasNewChanged;
    const std::map<int64_t, bool>& HasNewMsg() const { return _hasNewMsg; }
    void SetMsgRead(int64_t channelId);
    // In one of the channels that concern the player.
    bool ChannelHasNew() const;

    void RequestSelectDisableChat();

    // --- Private chats and small groups

    // With a role whose id is not known when it is below 0.
    void ChatPrivate(const std::string& targetRoleName, int64_t targetRoleId);
    void StartPrivateMessage(int64_t user, const std::string& roleName);

    void CreateGroup(const std::string& name);
    void UpdateGroupName(int64_t channelId, const std::string& name);
    bool CheckIsMaxChannel() const;
    // Tells one role, or a group, about `info`.
    void GroupMemberNotify(const ChannelInfoBean& info, ChatCmdType cmdType, int64_t channelID, ChatChannel channelType,
                           int64_t toRoleID);
    // The group's own record.
    void GroupCmdNotify(ChatCmdType cmdType, int64_t channelID, ChatChannel channelType, int64_t toRoleID);
    void GroupNotify(int64_t channelID, const std::string& message, bool needSendCmd);
    // The player goes. An owner ends the group.
    void QuitGroup(int64_t channelId);

    // --- Places

    // In the units that players read.
    void SharePosition(int64_t channelId, int32_t posX, int32_t posY, const std::string& toRoleName);
    void ShareGangMarking(int64_t channelId, int32_t posX, int32_t posY, int32_t id);
    // A message as it is shown, with links to what it tells of. Nothing of what others wrote is a mark by itself.
    static void HandleMessage(const RecvMessageBean& data, ui::RichText& field);

    // --- Views

    void OnUIOpen();
    void OnUIClose();
    void OpenChat(std::function<void()> closeAction = {}, const std::string& message = {},
                  const std::string& sendMessage = {});

    void Update() override;

protected:
    void OnCreate() override;

private:
    struct CommandReceived {
        ChatCmdMessage command;
        int64_t sender, toRole;
    };

    // Connection
    void Init(const std::string& appId);
    void Listen();
    void ConnectChatServer();
    void OnLogin(int32_t result, const std::string& user);
    void OnLogout();
    void OnPaused(bool paused);
    void Reset();
    void InitDefaultChannel();
    void ShowWaiting();
    void RequestRoleInfo();
    void OnLobbySynRoleInfoRep(const LobbySynRoleInfoRep::Data& reply);

    // Channels
    void FollowScene();
    void FollowGangs();
    void FollowGang(ChatChannel kind, int64_t gangId, int64_t placeholder);
    void JoinRooms();
    void LeaveRoom(int64_t channelId);
    void OnRoomJoined(int32_t result, const std::string& room);
    void OnRoomLeft(int32_t result, const std::string& room);
    void OnEnterBattleFromLobbyRep(const EnterBattleFromLobbyRep::Data& reply);
    void OnLobbySendBirdUpadateNameRep(const LobbySendBirdUpadateNameRep::Data& reply);
    Channel FindKind(ChatChannel kind) const;

    // Messages
    bool IsRefused(const ChannelInfoBean& channel, const std::string& toRoleName, const std::string& content,
                   bool needCheck) const;
    std::string BanText(const ChannelInfoBean& channel) const;
    Shared<RecvMessageBean> MakeMessage(const ChannelInfoBean& channel, ChatContentType msgType,
                                        const std::string& content) const;
    void RefreshGroupIfOld(const ChannelInfoBean& channel);
    void Send(int64_t channelId, const Shared<RecvMessageBean>& data, ChatChannel kind);
    void OnSent(int64_t request, int32_t result);
    void OnMessage(const ChatService::Message& message);
    void OnHistory(ChatService::Type type, const std::string& target,
                   const std::vector<ChatService::Message>& messages);
    void OnContacts(const std::vector<std::string>& contacts);
    void HandleMessage(const ChatService::Message& message, bool isHistory);
    void HandleSystemMessage(const ChatService::Message& message);
    void HandlePrivateMessage(const Shared<RecvMessageBean>& data);
    void HandleRoomMessage(const Shared<RecvMessageBean>& data, int64_t channelId, bool isHistory);
    void HandleSynMessage(int64_t channelId, const Shared<RecvMessageBean>& data);
    void ConfirmKnown(int64_t channelId, int64_t time);
    bool IsGroupMember(int64_t channelId, int64_t role) const;
    void UpdateMsg(int64_t channelId);
    void UpdateMessageTimestamp(int64_t channelId, int64_t time);
    void SetUnreadMsg(int64_t channelId);
    void OnLobbyReduceMyHornRep(const LobbyReduceMyHornRep::Data& reply);
    void OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply);
    void OnLobbySelectDisableChatRep(const LobbySelectDisableChatRep::Data& reply);
    void OnBans(const std::vector<ChatService::Ban>& bans) { _forbiddenSpeakList = bans; }

    // Groups
    void OnLobbyGetRoleBaseInfoByNameRep(const LobbyGetRoleBaseInfoByNameRep::Data& reply);
    bool IsFull() const;
    void DeleteGroup(int64_t channelId);
    void AddCmdMessage(const RecvMessageBean& message);
    void HandleCmdMessage();
    void Apply(const CommandReceived& received, std::set<int64_t>& gone);
    void ApplyInvite(const CommandReceived& received);
    void OnProfile(const std::string& user, const ChatService::Profile& profile);
    void UpdateUserInfo();
    bool CheckIsNewGroup(int64_t id) const;
    void OnGroupJoined(const Channel& group);
    void ReadGroups(const std::string& text);
    void ReadMembers(ChannelInfoBean& group) const;
    void SaveLocalChannelMembers() const;

    std::unique_ptr<ChatService> service;
    Map<int64_t, Channel> _channelInfos;
    std::set<int64_t> joined; // rooms, since the last login to the service
    int64_t _curChannelId = -1;
    int64_t RoomID = 0;  // 0: in none
    int64_t _roleId = 0; // whose chat this is
    bool _isLogin = false;
    bool _isConnect = false;
    double _lastConnectTime = 0;
    int32_t _openUICount = 0;
    bool _isShowWaiting = false;
    Timer _isReqRoleInfo;
    Ref<Component> scene;
    Ref<PanelChat> _panelChat;

    ChatStore store;
    std::map<int64_t, bool> _hasNewMsg;
    std::map<int64_t, int64_t> _maxTImeMap;                    // up to when a channel is known
    std::map<int64_t, Shared<RecvMessageBean>> _messageStatus; // on their way, by request
    double _lastChatTime = 0;
    std::string _lastChatMsg;
    std::set<ChatChannel> _muteChannel;
    int64_t muteEnd = 0; // milliseconds since 1970 (UTC)
    Timer _clearMunt;
    std::vector<ChatService::Ban> _forbiddenSpeakList;
    Timer bansTimer;

    std::optional<ChatService::Profile> _userInfo;
    std::string _privateRoleName;
    std::deque<CommandReceived> _cmdMsgs;
    double _setCmdTime = 0;
};
