#pragma once

#include "client/chat/ChatBans.h"
#include "client/chat/ChatChannels.h"
#include "client/chat/ChatStore.h"
#include "client/chat/ChatWords.h"
#include "client/chat/groups/ChatGroups.h"
#include "client/chat/service/ChatService.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"
#include "protocol/messages/lobby/chat.h"
#include "protocol/messages/lobby/login.h"
#include "protocol/messages/lobby/social.h"
#include "protocol/messages/ls/role.h"

#include <map>

class FriendsManager;
class PanelChat;

// What the player writes and reads. It runs over an instant-message service.
class ChatManager : public Component {
public:
    static constexpr int32_t MAX_HISTORY_NUM = 20;      // messages of a room that was joined
    static constexpr int32_t MAX_ALL_HISTORY_NUM = 100; // of a private chat
    static constexpr double CHAT_INTERVAL = 5;          // seconds before the same text may be sent again

    using Messages = ChatStore::Messages;

    static Ref<ChatManager> Instance();
    static ChatChannels& Channels() { return Instance()->_channels; }
    static ChatGroups& Groups() { return Instance()->_groups; }

    // --- Connection

    // After each login to the lobby, with key and secret of the message service, joined by "@".
    void OnLoginOk(const std::string& appID);
    void LogOut();
    bool IsConnected() const { return _isConnect; }
    // False too where there is no service to connect to.
    bool IsConnecting() const { return _service && !_isConnect; }
    Signal<> onConnectionChanged;
    // The player is told when it isn't.
    bool CheckIsConnected() const;
    static const std::string& RoleName();
    static void OnRoleNameChanged(const std::string& name);
    // The alliance on the battlefield, in a battle; else the lobby's.
    static int64_t GetGangID();

    // --- Messages

    static bool IsOwn(const RecvMessageBean& message);
    // Nobody's words but the game's.
    static bool IsOfSystem(const RecvMessageBean& message) { return message.fromRoleId == 0; }
    // Not the same text again at once.
    bool CanSendMsgNow(const std::string& content) const;
    // False when it was refused: the player has been told why.
    bool SendChatMsg(int64_t channelId, const std::string& toRoleName, ChatContentType msgType,
                     const std::string& content, bool needCheck);
    // In the units that players read.
    void SharePosition(int64_t channelId, int32_t posX, int32_t posY);
    void ShareGangMarking(int64_t channelId, int32_t posX, int32_t posY, int32_t id);
    // To the others, and to the player's own list at once.
    void AddSendData(int64_t channelId, const Shared<RecvMessageBean>& data);
    void Send(int64_t channelId, const Shared<RecvMessageBean>& data, ChatChannel kind);

    const Messages& GetChannelData(int64_t channelId) const { return _store.Get(channelId); }
    // The newest, the oldest of them first.
    Messages GetLatestMsg(int64_t channelId, size_t needCount) const;
    // What is new in a channel; or everything, when more has changed.
    Signal<int64_t, const Messages&> onReceiveMsg;
    Signal<const Shared<RecvMessageBean>&> onConfirmed; // an own message has arrived

    // --- Private chats

    // With a role whose id is not known when it is below 0.
    void ChatPrivate(const std::string& targetRoleName, int64_t targetRoleId);
    void StartPrivateMessage(int64_t user, const std::string& roleName);
    // For good, also from a small group. False without a connection.
    bool LeaveChannel(int64_t channelId);
    void SetProfile(const ChatService::Profile& profile);

    // --- Views

    void OpenChat(std::function<void()> closeAction = {}, const std::string& message = {},
                  const std::string& sendMessage = {});
    // What the player has begun to write, and what he has sent last: they outlive the window.
    std::string SavedInput, LastInput;

    void Update() override;

protected:
    void OnCreate() override;
    void OnDestroy() override { LogOut(); }

private:
    // Connection
    void Init(const std::string& appId);
    void ConnectChatServer();
    void OnLogin(int32_t result, const std::string& user);
    void OnLogout() { SetConnected(false); }
    void SetConnected(bool isConnected);
    void OnPaused(bool paused);
    void RequestRoleInfo();
    void OnLobbySynRoleInfoRep(const LobbySynRoleInfoRep::Data& reply);

    // Rooms
    void OnRoomJoined(int32_t result, const std::string& room);
    void OnRoomLeft(int32_t result, const std::string& room);
    void OnEnterBattleFromLobbyRep(const EnterBattleFromLobbyRep::Data&) { _channels.EnterBattle(); }
    void OnLobbySendBirdUpadateNameRep(const LobbySendBirdUpadateNameRep::Data& reply);
    void OnProfile(const std::string& user, const ChatService::Profile& profile);

    // Messages
    bool IsRefused(const ChannelInfoBean& channel, const std::string& toRoleName, const std::string& content,
                   bool needCheck) const;
    Shared<RecvMessageBean> MakeMessage(const ChannelInfoBean& channel, ChatContentType msgType,
                                        const std::string& content) const;
    void RefreshGroupIfOld(const ChannelInfoBean& channel);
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
    void OnLobbyReduceMyHornRep(const LobbyReduceMyHornRep::Data& reply);
    void OnLobbyFriendListRes(const LobbyFriendListRes::Data& reply);

    ChatChannels _channels;
    ChatGroups _groups{*this, _channels};
    Ref<ChatBans> _bans;
    ChatStore _store;

    std::unique_ptr<ChatService> _service;
    int64_t _roleId = 0;          // 0 before the lobby's login
    Ref<FriendsManager> _friends; // the role's: there while it plays
    bool _isConnect = false;
    bool _knowsBlocked = false;
    double _lastConnectTime = 0; // when it was last tried
    bool _isReqRoleInfo = false;
    Timer _bansTimer;
    Ref<PanelChat> _panelChat;

    std::map<int64_t, Shared<RecvMessageBean>> _messageStatus; // on their way, by request
    double _lastChatTime = 0;
    std::string _lastChatMsg;
};
