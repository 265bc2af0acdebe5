#pragma once

#include "client/chat/ChatChannel.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"
#include "protocol/codec/Map.h"

#include <map>
#include <set>
#include <vector>

class ChatService;

// The channels of the player's chat: they follow his role from battle to battle and from alliance to alliance. One of
// them is the one that he looks at; in the others something can be new.
class ChatChannels {
public:
    // A channel's id is also the name of its room. Battles, rooms and groups add their number to the base.
    static constexpr int64_t LOBBY_CHANNEL_ID = int64_t{1} << 62;
    static constexpr int64_t GANG_CHANNEL_ID = int64_t{1} << 61;  // without an alliance in the lobby
    static constexpr int64_t GANG2_CHANNEL_ID = int64_t{1} << 60; // without one on the battlefield
    static constexpr int64_t BATTLE_CHANNEL_ID = int64_t{1} << 59;
    static constexpr int64_t ROOM_CHANNEL_ID = int64_t{1} << 58;
    static constexpr int64_t GROUP_CHANNEL_ID = int64_t{1} << 57;
    static constexpr int64_t SYSTEM_CHANNEL_ID = int64_t{1} << 56;

    using Channel = Shared<ChannelInfoBean>;

    Channel AddChannel(int64_t id, ChatChannel kind, int64_t userID);
    void AddChannel(const Channel& bean, bool isInit);
    void AddSystemChannel();
    // With a role, under the name that it has now.
    void AddPrivateChat(int64_t role, const std::string& name);
    void DeleteTab(int64_t channelId);
    // None when the player has no such channel.
    Channel GetChannel(int64_t channelId) const;
    ChatChannel GetChannelType(int64_t channelId) const;
    bool CheckChannelType(ChatChannel kind, int64_t channelId) const { return GetChannelType(channelId) == kind; }
    bool CheckIsPrivateChannel(int64_t channelId) const { return CheckChannelType(CHAT_CHANNEL_PRIVATE, channelId); }
    // In the language that the player has now.
    std::string GetTabName(int64_t channelId) const;
    // As tabs show them.
    std::vector<Channel> GetSortChannelInfoList() const;
    std::vector<Channel> Groups() const;
    // Private chats and small groups.
    int64_t CountPersonal() const;
    Signal<> onChannelsChanged;

    // --- The one that the player looks at

    int64_t CurChannelID() const { return _curChannelId; }
    void SetCurChannelID(int64_t channelId);
    void ResetChannel(bool forceReset, bool isNeedCheckEnable);
    // The largest number when there is none of that kind.
    int64_t GetChannelId(ChatChannel kind, bool isNeedCheckEnable) const;
    bool CheckCurrentChannel(ChatChannel kind) const { return CheckChannelType(kind, _curChannelId); }
    // The player can write there now.
    bool CheckChannelEnable(int64_t channelId) const;
    Signal<int64_t> onCurChannelChanged;

    // --- What is new

    const std::map<int64_t, bool>& HasNewMsg() const { return _hasNewMsg; }
    void SetUnreadMsg(int64_t channelId);
    void SetMsgRead(int64_t channelId);
    // In one of the channels that concern the player.
    bool ChannelHasNew() const;
    // A message of that time has come. What is older than one that is known isn't new.
    void OnMessage(int64_t channelId, int64_t time, bool isOwn);
    void UpdateMessageTimestamp(int64_t channelId, int64_t time);
    Signal<int64_t, bool> onHasNewChanged;

    // --- Where the role is

    // Those that a role has from its login on.
    void Begin();
    // Once a frame. Without a connection there is no service, and its rooms wait.
    void Follow(ChatService* service);
    // Every room has to be joined again.
    void OnLogin();
    void EnterBattle();
    // Of the lobby's room in which the player waits for a battle. Gives the channel.
    int64_t JoinRoomChannel(int64_t roomId);
    void LeaveRoom() { RoomID = 0; }

private:
    Channel FindKind(ChatChannel kind) const;
    void FollowScene();
    void FollowGangs();
    void FollowGang(ChatChannel kind, int64_t gangId, int64_t placeholder);

    Map<int64_t, Channel> _channelInfos;
    std::set<int64_t> _joined; // rooms, since the last login to the service
    int64_t _curChannelId = -1;
    int64_t RoomID = 0; // 0: in none
    Ref<Component> _scene;
    std::map<int64_t, bool> _hasNewMsg;
    std::map<int64_t, int64_t> _maxTImeMap; // up to when a channel is known
};
