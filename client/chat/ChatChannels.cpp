/*
 * Keeps the player's chat channels, which of them is current, and which have unread messages. The
 * records in _channelInfos are shared, so a change to one is seen by its holders. Follow fits the
 * channels to the scene and the alliances first, and then joins and leaves the service's rooms to
 * match. When the current channel disappears or no longer suits the place, ResetChannel picks
 * another. Listeners learn of changes through the three events for the list, the current channel
 * and the unread marks.
 */
#include "client/chat/ChatChannels.h"

#include "client/chat/service/ChatService.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/BattleKinds.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/PlayerState.h"

#include <algorithm>
#include <limits>

// Fixed channels count down from here by their kind, so they come before chats, which are ordered
// by the time of their last message.
static constexpr int64_t FirstOrder = std::numeric_limits<int64_t>::max();
// Stands for no channel found; GetChannelType gives End for an id that isn't in the map.
static constexpr int64_t NoChannel = std::numeric_limits<int64_t>::max();

// Gives the text key of a kind. The names follow the order of ChatChannel, and End has none, so it
// must not be passed.
static const char* NameOf(ChatChannel kind)
{
    static constexpr const char* names[] = {"CHAT_CHANNEL_LOBBY", "CHAT_CHANNEL_BATTLE",  "CHAT_CHANNEL_GANG",
                                            "CHAT_CHANNEL_GANG2", "CHAT_CHANNEL_PRIVATE", "CHAT_CHANNEL_SMALL_GROUP",
                                            "CHAT_CHANNEL_ROOM",  "CHAT_CHANNEL_SYSTEM"};
    return names[kind];
}

// Kinds of which there is one channel at a time, though its id can change with the battle,
// alliance or room.
static bool IsSingle(ChatChannel kind)
{
    return kind == CHAT_CHANNEL_BATTLE || kind == CHAT_CHANNEL_GANG || kind == CHAT_CHANNEL_GANG2 ||
           kind == CHAT_CHANNEL_ROOM;
}

ChatChannels::Channel ChatChannels::FindKind(ChatChannel kind) const
{
    const auto found =
        std::ranges::find_if(_channelInfos, [&](const auto& each) { return each.second->chanelType == kind; });
    return found == _channelInfos.end() ? Channel() : found->second;
}

// A single kind loses its former channel, even under another id. A record with the same id is
// replaced by a fresh one. Unlike the other overload this raises no event, which is left to the
// callers.
ChatChannels::Channel ChatChannels::AddChannel(int64_t id, ChatChannel kind, int64_t userID)
{
    if (const Channel old = IsSingle(kind) ? FindKind(kind) : Channel()) _channelInfos.erase(old->channelId);
    return _channelInfos[id] = Share(
               ChannelInfoBean{.channelId = id, .chanelType = kind, .orderId = FirstOrder - kind, .manageID = userID});
}

void ChatChannels::AddChannel(const Channel& bean, bool isInit)
{
    if (isInit) bean->isLoadHistory = false;
    _channelInfos[bean->channelId] = bean;
    onChannelsChanged.Raise();
}

void ChatChannels::AddSystemChannel()
{
    // By its kind it would get FirstOrder - 7; this puts it directly behind the battlefield
    // alliance at FirstOrder - 3.
    AddChannel(SYSTEM_CHANNEL_ID, CHAT_CHANNEL_SYSTEM, 2)->orderId = FirstOrder - 4;
}

void ChatChannels::AddPrivateChat(int64_t role, const std::string& name)
{
    // A known chat just takes the new name and keeps its order and history.
    if (const Channel known = GetChannel(role))
        known->channelName = name;
    else
        AddChannel(Share(ChannelInfoBean{.channelId = role, .channelName = name, .chanelType = CHAT_CHANNEL_PRIVATE}),
                   false);
}

void ChatChannels::DeleteTab(int64_t channelId)
{
    _channelInfos.erase(channelId);
    SetMsgRead(channelId);
    // The channel is already erased, so its kind is End, and that is what makes ResetChannel
    // choose another.
    if (_curChannelId == channelId) ResetChannel(false, true);
    onChannelsChanged.Raise();
}

std::vector<ChatChannels::Channel> ChatChannels::GetSortChannelInfoList() const
{
    std::vector<Channel> channels;
    for (const auto& [id, channel] : _channelInfos) {
        const ChatChannel kind = channel->chanelType;
        const bool isOfBattle = kind == CHAT_CHANNEL_BATTLE || kind == CHAT_CHANNEL_GANG2;
        // Room channels are left out, and those of a battle while the player is in the lobby.
        if (kind != CHAT_CHANNEL_ROOM && !(isOfBattle && GameUtils::IsInLobby())) channels.push_back(channel);
    }
    std::ranges::stable_sort(channels, std::ranges::greater(), [](const Channel& each) { return each->orderId; });
    return channels;
}

std::vector<ChatChannels::Channel> ChatChannels::Groups() const
{
    std::vector<Channel> groups;
    for (const auto& [id, channel] : _channelInfos)
        if (channel->chanelType == CHAT_CHANNEL_SMALL_GROUP) groups.push_back(channel);
    return groups;
}

int64_t ChatChannels::CountPersonal() const
{
    return std::ranges::count_if(_channelInfos, [](const auto& each) {
        return each.second->chanelType == CHAT_CHANNEL_PRIVATE || each.second->chanelType == CHAT_CHANNEL_SMALL_GROUP;
    });
}

ChatChannels::Channel ChatChannels::GetChannel(int64_t channelId) const
{
    const Channel* channel = _channelInfos.Get(channelId);
    return channel ? *channel : Channel();
}

ChatChannel ChatChannels::GetChannelType(int64_t channelId) const
{
    const Channel channel = GetChannel(channelId);
    return channel ? channel->chanelType : ChatChannel::End;
}

std::string ChatChannels::GetTabName(int64_t channelId) const
{
    const Channel channel = GetChannel(channelId);
    if (!channel) return "";
    return channel->channelName.empty() ? Localization::Get(NameOf(channel->chanelType)) : channel->channelName;
}

// --- The one that the player looks at

bool ChatChannels::CheckChannelEnable(int64_t channelId) const
{
    // Whether a channel can be used where the player is now. Ids of battles and rooms are a base
    // plus the number of the battle or room, so a channel left over from another one fails the
    // comparison.
    const auto& entry = *Session::EnterBattleData;
    switch (GetChannelType(channelId)) {
    case CHAT_CHANNEL_BATTLE:
        return !GameUtils::IsInLobby() && channelId == BATTLE_CHANNEL_ID + entry.id;
    case CHAT_CHANNEL_GANG:
        // Without an alliance the placeholder channel exists but can't be used.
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

void ChatChannels::SetCurChannelID(int64_t channelId)
{
    // The new id is stored before the event, so listeners that ask already get it. Choosing the
    // same channel again raises no event here but still marks it as read.
    if (std::exchange(_curChannelId, channelId) != channelId) onCurChannelChanged.Raise(channelId);
    SetMsgRead(channelId);
}

void ChatChannels::ResetChannel(bool forceReset, bool isNeedCheckEnable)
{
    const ChatChannel kind = GetChannelType(_curChannelId);
    // A player in a room channel stays there, even with forceReset.
    if (kind == CHAT_CHANNEL_ROOM) return;
    const bool isOver = GameUtils::IsInLobby() && (kind == CHAT_CHANNEL_BATTLE || kind == CHAT_CHANNEL_GANG2);
    // The current channel stays if it still exists, isn't one of a battle that was left for the
    // lobby, and no reset is forced.
    if (kind != ChatChannel::End && !forceReset && !isOver) return;
    if (!GameUtils::IsInBattle())
        SetCurChannelID(GetChannelId(CHAT_CHANNEL_LOBBY, true));
    else if (BattleKinds::IsInGangBattle())
        SetCurChannelID(GetChannelId(CHAT_CHANNEL_GANG2, isNeedCheckEnable));
    else
        SetCurChannelID(GetChannelId(CHAT_CHANNEL_BATTLE, true));
}

int64_t ChatChannels::GetChannelId(ChatChannel kind, bool isNeedCheckEnable) const
{
    // The battlefield alliance may have no channel of its own when it is the same as the lobby's;
    // see FollowGang.
    if (kind == CHAT_CHANNEL_GANG2 && !FindKind(kind)) kind = CHAT_CHANNEL_GANG;
    for (const auto& [id, channel] : _channelInfos)
        if (channel->chanelType == kind && (!isNeedCheckEnable || CheckChannelEnable(id))) return id;
    // The check is a preference, not a condition: if no channel of the kind passes it, the first
    // one found is returned all the same.
    const Channel first = FindKind(kind);
    return first ? first->channelId : NoChannel;
}

// --- What is new

void ChatChannels::UpdateMessageTimestamp(int64_t channelId, int64_t time)
{
    int64_t& newest = _maxTImeMap[channelId];
    // Older messages, such as those of a history, can't turn the time back.
    newest = std::max(newest, time);
}

void ChatChannels::OnMessage(int64_t channelId, int64_t time, bool isOwn)
{
    const Channel channel = GetChannel(channelId);
    if (!channel) return;
    // This has to come before the update below, after which no message would be newer. With 500 as
    // the newest time, a message of 400 leaves no mark and one of 600 does.
    if (!isOwn && _maxTImeMap[channelId] < time) SetUnreadMsg(channelId);
    UpdateMessageTimestamp(channelId, time);
    // The world, battle and alliance channels keep their fixed places; a chat or group moves up
    // with its latest message.
    if (channel->chanelType < CHAT_CHANNEL_PRIVATE) return;
    channel->orderId = std::max(channel->orderId, time);
    onChannelsChanged.Raise();
}

void ChatChannels::SetUnreadMsg(int64_t channelId)
{
    // The player is already looking at it.
    if (channelId == _curChannelId) return;
    _hasNewMsg[channelId] = true;
    onHasNewChanged.Raise(channelId, true);
}

void ChatChannels::SetMsgRead(int64_t channelId)
{
    _hasNewMsg[channelId] = false;
    onHasNewChanged.Raise(channelId, false);
}

bool ChatChannels::ChannelHasNew() const
{
    return std::ranges::any_of(_hasNewMsg, [this](const auto& mark) {
        const auto [id, isNew] = mark;
        const ChatChannel kind = GetChannelType(id);
        // Marks of erased channels don't count either, since CheckChannelEnable refuses an id of
        // kind End.
        return isNew && id != _curChannelId && id != SYSTEM_CHANNEL_ID && id != LOBBY_CHANNEL_ID &&
               kind != CHAT_CHANNEL_BATTLE && kind != CHAT_CHANNEL_ROOM && CheckChannelEnable(id);
    });
}

// --- Where the role is

void ChatChannels::Begin()
{
    AddChannel(LOBBY_CHANNEL_ID, CHAT_CHANNEL_LOBBY, 0);
    // The alliances start under placeholder ids, which FollowGangs exchanges for the real ones
    // once they are known.
    AddChannel(GANG_CHANNEL_ID, CHAT_CHANNEL_GANG, Session::EnterBattleData->gangId);
    AddChannel(GANG2_CHANNEL_ID, CHAT_CHANNEL_GANG2, -1);
    ResetChannel(false, true);
}

void ChatChannels::OnLogin()
{
    // With the set empty, the next Follow that has a service joins the rooms again.
    _joined.clear();
    for (const auto& [id, channel] : _channelInfos)
        channel->isLoadHistory = false;
}

// Whether the message service has a room for the channel. Private chats, the system channel and
// the alliance placeholders have none.
static bool HasRoom(const ChannelInfoBean& channel)
{
    return channel.chanelType != CHAT_CHANNEL_PRIVATE && channel.chanelType != CHAT_CHANNEL_SYSTEM &&
           channel.channelId != ChatChannels::GANG_CHANNEL_ID && channel.channelId != ChatChannels::GANG2_CHANNEL_ID;
}

void ChatChannels::Follow(ChatService* service)
{
    FollowScene();
    if (!service) return;
    // Alliances come before the rooms: an exchanged id makes the loops below leave the old room
    // and join the new one in the same call.
    FollowGangs();
    std::erase_if(_joined, [&](int64_t id) {
        if (GetChannel(id)) return false;
        service->LeaveRoom(std::to_string(id));
        return true;
    });
    // The insert succeeds once for each id, so a repeated call doesn't join a room twice.
    for (const auto& [id, channel] : _channelInfos)
        if (HasRoom(*channel) && _joined.insert(id).second) service->JoinRoom(std::to_string(id));
}

void ChatChannels::FollowScene()
{
    const Ref<Component> current = Session::Battle ? Session::Battle : Session::Lobby;
    // The current channel is reconsidered once for each new scene, not at each call.
    if (!current || _scene == current) return;
    _scene = current;
    ResetChannel(false, true);
}

void ChatChannels::FollowGangs()
{
    FollowGang(CHAT_CHANNEL_GANG, Session::EnterBattleData->gangId, GANG_CHANNEL_ID);
    // Until the main player has an id, the battlefield alliance's channel stays as it is.
    if (PlayerManager::Instance() && PlayerManager::MainPlayer()._id > 0)
        FollowGang(CHAT_CHANNEL_GANG2, PlayerManager::MainPlayer()._ganId, GANG2_CHANNEL_ID);
}

void ChatChannels::FollowGang(ChatChannel kind, int64_t gangId, int64_t placeholder)
{
    const int64_t wanted = gangId > 0 ? gangId : placeholder;
    const Channel old = FindKind(kind);
    // Nothing to do if the kind already has the wanted id, or has no channel of its own because
    // another one uses that id. Past this line, old is set whenever the wanted channel exists, and
    // the erase below needs that.
    if (old ? old->channelId == wanted : bool(GetChannel(wanted))) return;
    // Noted before the old channel goes, so that the player can be moved along to the new id.
    const bool isCurrent = old && old->channelId == _curChannelId;
    // On the battlefield the alliance can be the one of the lobby: one channel is enough, which stays in the lobby.
    if (kind == CHAT_CHANNEL_GANG2 && GetChannel(wanted))
        _channelInfos.erase(old->channelId);
    else
        AddChannel(wanted, kind, gangId);
    if (isCurrent) SetCurChannelID(wanted);
    onChannelsChanged.Raise();
}

void ChatChannels::EnterBattle()
{
    // This drops the channel of an earlier battle. If that was the current one, its id is now
    // unknown and ResetChannel moves on to a channel of the new battle.
    AddChannel(BATTLE_CHANNEL_ID + Session::EnterBattleData->id, CHAT_CHANNEL_BATTLE, -1);
    ResetChannel(false, true);
    onChannelsChanged.Raise();
}

int64_t ChatChannels::JoinRoomChannel(int64_t roomId)
{
    // Set even when the channel already exists, because CheckChannelEnable accepts just the
    // channel of this room.
    RoomID = roomId;
    if (const int64_t id = ROOM_CHANNEL_ID + roomId; GetChannel(id)) return id;
    return AddChannel(ROOM_CHANNEL_ID + roomId, CHAT_CHANNEL_ROOM, -1)->channelId;
}
