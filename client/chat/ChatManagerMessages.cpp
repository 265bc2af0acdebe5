// What players write: sent, received and kept.

#include "client/chat/ChatEmojis.h"
#include "client/chat/ChatLimits.h"
#include "client/chat/ChatManager.h"
#include "client/chat/friends/FriendsManager.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "config/tables/battlefield.h"
#include "engine/Clock.h"

#include <unicode/uchar.h>
#include <unicode/unistr.h>

#include <fmt/format.h>

#include <algorithm>
#include <bit>

// Carries a message from the player's input to the service and from the service into the store.
// SendChatMsg checks, builds and sends; the message is shown at once as Pending, and OnSent later
// confirms or removes it by its request number. Live and old messages both enter through
// HandleMessage, which corrects what the sender may have made up, hands commands to the groups and
// passes the rest on by private chat or room to HandleSynMessage. There the store decides what is
// new and listeners hear of it.
static constexpr int32_t NoHorn = 212, IsBlocked = 225;

// Returns true in each case, so that IsRefused can tell the reason and refuse in one statement.
static bool Refuse(const char* reason)
{
    Tell(reason);
    return true;
}

static bool RefuseWithCode(int32_t code)
{
    ErrCodeManager::ShowServerError(code);
    return true;
}

// Compares with full Unicode case folding, not letter by letter: "Straße" and "STRASSE" count as
// the same name.
static bool IsSameName(const std::string& a, const std::string& b)
{
    return icu::UnicodeString::fromUTF8(a).caseCompare(icu::UnicodeString::fromUTF8(b), U_FOLD_CASE_DEFAULT) == 0;
}

bool ChatManager::IsOwn(const RecvMessageBean& message)
{
    return message.fromRoleId == Session::RoleId();
}

// --- Sending

bool ChatManager::CanSendMsgNow(const std::string& content) const
{
    // The same text 3 seconds after the last one is refused, after 6 seconds it passes, and a
    // different text passes at once. SendChatMsg sets the two values but doesn't test them itself,
    // so callers have to ask first.
    return !content.empty() && (content != _lastChatMsg || Clock::Now() - _lastChatTime > CHAT_INTERVAL);
}

// The first reason that applies is the only one the player sees, so the order matters. Every path
// that returns true has shown something before.
bool ChatManager::IsRefused(const ChannelInfoBean& channel, const std::string& toRoleName, const std::string& content,
                            bool needCheck) const
{
    const auto friends = FriendsManager::Instance();
    if (channel.chanelType == CHAT_CHANNEL_PRIVATE && friends->IsInBlack(channel.channelId))
        return RefuseWithCode(IsBlocked);
    if (const std::string ban = _bans->TextFor(channel); !ban.empty()) {
        UIManager::Instance()->ShowErrorMessage(ban);
        return true;
    }
    // This has to stay ahead of the filter below, which uses the service without asking whether
    // there is one.
    if (!CheckIsConnected()) return true;
    // A gang channel that still has the bare constant as its id stands for no gang, and the player
    // is told so.
    if (channel.channelId == ChatChannels::GANG_CHANNEL_ID || channel.channelId == ChatChannels::GANG2_CHANNEL_ID)
        return Refuse("CHAT_NO_GANG");
    if (channel.chanelType == CHAT_CHANNEL_LOBBY && Session::RoleData->hornCnt < 1) return RefuseWithCode(NoHorn);
    // Any change that the filter would make refuses the whole text; it is not sent in altered
    // form. Text that the game has composed itself comes with needCheck false.
    if (needCheck && _service->Filter(content) != content) return Refuse("Chat_Error");
    if (!toRoleName.empty() && IsSameName(toRoleName, RoleName())) return Refuse("CHAT_CANNOT_SEND_TO_SELF_ERR");
    // The code is shown only if the name is blocked, and the result is true only then. An empty
    // name means that nobody in particular is addressed.
    return !toRoleName.empty() && friends->IsInBlack(toRoleName) && RefuseWithCode(IsBlocked);
}

// The capital comes first, then the first of the player's cities. Outside a battle, or without any
// city, the position is -1, -1.
static Vector2D GetCapitalPos()
{
    if (const auto players = PlayerManager::Instance()) {
        if (const auto capital = players->GetCapitalCityAttr()) return capital->pos;
        if (const auto cities = PlayerManager::MainPlayer().CitiesMine(); !cities.empty()) return cities[0]->pos;
    }
    return {-1, -1};
}

Shared<RecvMessageBean> ChatManager::MakeMessage(const ChannelInfoBean& channel, ChatContentType msgType,
                                                 const std::string& content) const
{
    const auto& entry = *Session::EnterBattleData;
    const auto& role = *Session::RoleData;
    const ChatChannel kind = channel.chanelType;
    // fromCampId serves as the delivery state of a message: Pending here, 0 once OnSent has
    // confirmed it. fromBattleId is -1 when there is no PlayerManager.
    RecvMessageBean message{
        .channel = static_cast<uint8_t>(Localization::CurLanguage()),
        .fromRoleId = Session::RoleId(),
        ._fromName = RoleName(),
        .fromBattleId = PlayerManager::Instance() ? entry.id : -1,
        .fromMedals = role.activeMedals,
        .fromGangId = GetGangID(),
        ._message = content,
        ._fromHead = fmt::format("{}#{}#{}", role._headId, role.headFrame, role.chatMsgBgId),
        .createTime = ServerClock::Now(),
        .msgType = msgType,
        .roomId = 0,
        .fromCampId = ChatStore::Pending,
        .fromRoleType = role.isGM,
        .pos = GetCapitalPos(),
    };
    // Whoever has no gang, or writes in a plain room, sends the room's id; otherwise name, badge
    // and flag level of the gang go along.
    if (message.fromGangId < 1 || kind == CHAT_CHANNEL_ROOM) {
        message.roomId = channel.channelId;
    } else {
        message._fromGangName = entry._gangName;
        message._fromGangBadge = entry._badgeId;
        message.fromGangFlagLevel = role.honorInfo.gangFlagBean.flagLevel;
    }
    // In a private chat the channel id is the partner's role id. In the lobby it is the lobby's
    // own id, by which OnSent later knows that a horn has been spent.
    if (kind == CHAT_CHANNEL_PRIVATE || kind == CHAT_CHANNEL_LOBBY) message.toRoleId = channel.channelId;
    // When the player's own message comes back from the history, HandlePrivateMessage takes the
    // chat's name from here and drops the message if it is empty.
    if (kind == CHAT_CHANNEL_PRIVATE) message._toName = channel.channelName;
    return Share(std::move(message));
}

bool ChatManager::SendChatMsg(int64_t channelId, const std::string& toRoleName, ChatContentType msgType,
                              const std::string& content, bool needCheck)
{
    const auto channel = _channels.GetChannel(channelId);
    if (content.empty() || !channel || IsRefused(*channel, toRoleName, content, needCheck)) return false;
    // This must come before the message is added: it judges by the newest message in the store,
    // which afterwards would be the one just written.
    if (channel->chanelType == CHAT_CHANNEL_SMALL_GROUP) RefreshGroupIfOld(*channel);
    AddSendData(channelId, MakeMessage(*channel, msgType, content));
    // Remembered only after everything has passed, so a refused text can be tried again without
    // waiting.
    _lastChatMsg = content;
    _lastChatTime = Clock::Now();
    return true;
}

void ChatManager::SharePosition(int64_t channelId, int32_t posX, int32_t posY)
{
    const auto& battle = *Session::EnterBattleData;
    // The text is battle id, battleId, x and y, parted by commas: "7,2,120,45" would be the place
    // 120, 45. It is made of numbers only, so the filter is not asked.
    SendChatMsg(channelId, "", Position, fmt::format("{},{},{},{}", battle.id, battle.battleId, posX, posY), false);
}

void ChatManager::ShareGangMarking(int64_t channelId, int32_t posX, int32_t posY, int32_t id)
{
    const BattlefieldMarking* marking = Config<TBattlefieldMarking>().Get(id);
    const char32_t glyph = marking ? ChatEmojis::EmojieNames(marking->icon()) : 0;
    // Without a known marking, or an emoji for its icon, nothing is sent and the player is not
    // told.
    if (glyph == 0) return;
    const auto& battle = *Session::EnterBattleData;
    SendChatMsg(channelId, "", GangMarking,
                fmt::format("{},{},{},{},{}", battle.id, battle.battleId, posX, posY, ChatEmojis::ToText(glyph)),
                false);
}

// Who joined long ago may have missed who else is there.
void ChatManager::RefreshGroupIfOld(const ChannelInfoBean& channel)
{
    constexpr int64_t RefreshAge = 259201; // milliseconds
    constexpr size_t ManyMessages = 50;
    const Messages& messages = GetChannelData(channel.channelId);
    // An empty list has no newest message, and back() below must not be called on it.
    if (messages.empty()) return;
    if (messages.size() > ManyMessages || ServerClock::Now() - messages.back()->createTime >= RefreshAge)
        _groups.UpdateInfo(channel.channelId);
}

void ChatManager::AddSendData(int64_t channelId, const Shared<RecvMessageBean>& data)
{
    const auto channel = _channels.GetChannel(channelId);
    if (!channel) return;
    const ChatChannel kind = channel->chanelType;
    // Kinds from private upwards are ordered by their last activity, so sending moves the chat and
    // the list is announced as changed.
    if (kind >= CHAT_CHANNEL_PRIVATE) {
        channel->orderId = data->createTime;
        _channels.onChannelsChanged.Raise();
    }
    Send(channelId, data, kind);
    // Send, store and listeners are given the same shared object. When OnSent changes its state,
    // whoever holds that pointer sees the change without a search.
    _store.Echo(channelId, data);
    onReceiveMsg.Raise(channelId, {data});
}

void ChatManager::Send(int64_t channelId, const Shared<RecvMessageBean>& data, ChatChannel kind)
{
    // Without a service nothing leaves the device, but AddSendData still shows the message
    // locally.
    if (!_service) return;
    // Other clients send their whole buffer: zeros up to the next power of two, of 128 bytes at least.
    const qvio::Octets bytes = qvio::ToBytes(*data);
    std::vector<uint8_t> content(bytes.View().begin(), bytes.View().end());
    // 100 bytes become 128 and 300 become 512. resize fills the added bytes with zeros.
    content.resize(std::max<size_t>(std::bit_ceil(content.size()), 128));
    // Only a private chat is addressed to a person; each other kind counts as a room. Commands to
    // single group members therefore pass CHAT_CHANNEL_PRIVATE with the member's id as channel.
    const auto type = kind == CHAT_CHANNEL_PRIVATE ? ChatService::Type::Private : ChatService::Type::Room;
    const int64_t request = _service->Send(type, std::to_string(channelId), content);
    // Commands are not kept, as no view shows them: their results find nothing in OnSent and end
    // there.
    if (data->msgType != Command) _messageStatus[request] = data;
}

void ChatManager::OnSent(int64_t request, int32_t result)
{
    const auto found = _messageStatus.find(request);
    if (found == _messageStatus.end()) return;
    // The pointer is copied out first, because erasing the entry destroys the one inside it.
    const Shared<RecvMessageBean> message = found->second;
    _messageStatus.erase(found);
    if (result == ChatService::Done) {
        message->fromCampId = 0;
        onConfirmed.Raise(message);
        // Only the lobby channel costs a horn. For other messages the work is done here.
        if (message->toRoleId != ChatChannels::LOBBY_CHANNEL_ID) return;
        // Counted down at once, so that IsRefused already sees the lower number for the next
        // message; the server's reply then sets the true count.
        Session::RoleData->hornCnt--;
        LobbyRequest<LobbyReduceMyHornReq>();
    } else if (result == ChatService::Advertising) {
        // A removal can't be told as a new message, so listeners get the whole remaining list.
        // Results other than these two leave the message in the list as Pending.
        const int64_t channelId = _store.Remove(message);
        onReceiveMsg.Raise(channelId, GetChannelData(channelId));
        Refuse("Chat_Error");
    }
}

void ChatManager::OnLobbyReduceMyHornRep(const LobbyReduceMyHornRep::Data& reply)
{
    if (reply.retCode != 0) return ErrCodeManager::ShowServerError(NoHorn);
    // The server's count replaces the local one, which was only lowered in advance.
    Session::RoleData->hornCnt = reply.hornCnt;
}

// --- Receiving

void ChatManager::OnMessage(const ChatService::Message& message)
{
    HandleMessage(message, false);
}

void ChatManager::OnHistory(ChatService::Type type, const std::string& target,
                            const std::vector<ChatService::Message>& messages)
{
    for (const ChatService::Message& message : messages)
        RunStep([&] { HandleMessage(message, true); });
    // Looked up after the loop, since handling the messages may have created the private chat in
    // the first place. An empty history marks it as loaded too, so that the answer counts even if
    // nothing was ever said.
    if (const auto channel = _channels.GetChannel(std::atoll(target.c_str()));
        channel && type == ChatService::Type::Private)
        channel->isLoadHistory = true;
}

// What was said before the login is not new.
void ChatManager::OnContacts(const std::vector<std::string>& contacts)
{
    for (const std::string& contact : contacts) {
        // Set before the query, because the old messages will pass their own times to the channels
        // through HandleSynMessage and are to be measured against this moment.
        _channels.UpdateMessageTimestamp(std::atoll(contact.c_str()), ServerClock::Now());
        _service->QueryHistory(ChatService::Type::Private, contact, MAX_ALL_HISTORY_NUM);
    }
}

// Whoever writes can put anything into a message. The service alone knows who it was and when.
void ChatManager::HandleMessage(const ChatService::Message& message, bool isHistory)
{
    constexpr int64_t Tolerance = 60000; // between the clocks of game and service, in milliseconds
    const int64_t sender = std::atoll(message.sender.c_str());
    // Plain text is taken only from a sender that is no player, that is an id of 0 or below.
    // Players' clients send packed content, so text under a player's id is dropped.
    if (!message.text.empty()) return sender > 0 ? void() : HandleSystemMessage(message);

    qvio::OctetsStream os(message.content);
    const auto data = Share(RecvMessageBean{});
    data->Unmarshal(os);
    const int64_t receiver = std::atoll(message.receiver.c_str());
    // Members of a group tell in the game's name what has changed there.
    const bool isTheirs = data->fromRoleId == sender || (IsOfSystem(*data) && _groups.IsGroupMember(receiver, sender));
    // The sender id inside the content must match the one the service reports, or be 0 and come
    // from a member of the group. Nobody can write as another player this way, nor into the system
    // channel.
    if (receiver == ChatChannels::SYSTEM_CHANNEL_ID || sender <= 0 || !isTheirs) return;
    // The service counts in seconds, the message in milliseconds. With a service time of 1000, a
    // createTime above 1060000 is set back to 1000000; otherwise a message dated far ahead would
    // stay the newest. Earlier times are left alone.
    if (data->createTime > message.time * 1000 + Tolerance) data->createTime = message.time * 1000;
    for (std::string* name : {&data->_fromName, &data->_fromGangName, &data->_toName})
        *name = ChatLimits::Line(*name, ChatLimits::Name);
    // A list that is too long is dropped as a whole, not cut.
    if (data->fromMedals.size() > ChatLimits::Medals) data->fromMedals.clear();
    // The sender packed the message while it was still Pending, so that state arrives with it and
    // has to be cleared.
    data->fromCampId = 0;

    if (data->msgType == Command) {
        // What a room tells of the time before is news only to whoever doesn't know who else is there.
        const auto group = _channels.GetChannel(receiver);
        // A group that the player owns and that lists 2 members already ignores commands from the
        // history, while in somebody else's group 2 members still let them through and 3 do not.
        const size_t known = group && group->manageID == Session::RoleId() ? 1 : 2; // he himself, and who invited him
        const bool isNeeded =
            !isHistory || (message.type == ChatService::Type::Room && group && group->members.size() <= known);
        // Commands end here and are never stored or shown as messages.
        return isNeeded ? _groups.AddCmdMessage(*data) : void();
    }
    // Unlike on sending, a text that the filter changes is not refused but shown as the filter
    // returns it.
    data->_message = _service->Filter(ChatLimits::Line(data->_message, ChatLimits::Text));
    if (message.type == ChatService::Type::Private)
        HandlePrivateMessage(data);
    else
        HandleRoomMessage(data, receiver, isHistory);
}

void ChatManager::HandleSystemMessage(const ChatService::Message& message)
{
    const int64_t channelId = std::atoll(message.receiver.c_str());
    // A system message doesn't open a channel: for one that the player doesn't have it is dropped.
    if (!_channels.GetChannel(channelId)) return;
    HandleSynMessage(channelId, Share(RecvMessageBean{._fromName = "System" + message.receiver,
                                                      ._message = message.text,
                                                      ._fromHead = "role_icon_1",
                                                      .createTime = message.time * 1000,
                                                      .msgType = Normal,
                                                      .fromCampId = 0}));
}

void ChatManager::HandlePrivateMessage(const Shared<RecvMessageBean>& data)
{
    const bool isOwn = IsOwn(*data);
    // Own messages come back from the history as well, and there the partner is the receiver.
    // Without this they would open a chat of the player with himself.
    const int64_t partner = isOwn ? data->toRoleId : data->fromRoleId;
    const std::string& name = isOwn ? data->_toName : data->_fromName;
    if (partner <= 0 || (isOwn && name.empty())) return;
    // Blocked partners are left out here, before AddPrivateChat, so that they can't make a tab
    // appear. The player's own id is exempt.
    if (partner != Session::RoleId() && FriendsManager::Instance()->IsInBlack(partner)) return;
    // The chat must exist before the message is handed on, since the first message from somebody
    // may be what opens it.
    _channels.AddPrivateChat(partner, name);
    HandleSynMessage(partner, data);
}

void ChatManager::HandleRoomMessage(const Shared<RecvMessageBean>& data, int64_t channelId, bool isHistory)
{
    constexpr int64_t RecentMilliseconds = 10000;
    const auto channel = _channels.GetChannel(channelId);
    if (!channel) return;
    const bool isNews = !isHistory && channel->chanelType == CHAT_CHANNEL_SMALL_GROUP && !IsOfSystem(*data);
    // The difference may go either way, as clocks are not equal, hence abs. Together with isNews
    // it keeps a message delivered late from sending somebody away: 9 seconds old still counts, 10
    // no longer.
    const bool isRecent = std::abs(ServerClock::Now() - data->createTime) < RecentMilliseconds;
    // A stranger in the player's own group.
    if (isNews && isRecent && channel->manageID == Session::RoleId() &&
        !_groups.IsGroupMember(channelId, data->fromRoleId))
        _groups.SendAway(channelId, data->fromRoleId);
    // The message is passed on in any case, also when its sender has just been sent away.
    HandleSynMessage(channelId, data);
}

void ChatManager::HandleSynMessage(int64_t channelId, const Shared<RecvMessageBean>& data)
{
    const Messages added = _store.Add(channelId, {data});
    // Nothing added means nothing new, for instance when a history repeats what is stored. Then
    // neither listeners nor the channel's time are touched.
    if (added.empty()) return;
    onReceiveMsg.Raise(channelId, added);
    _channels.OnMessage(channelId, added.back()->createTime, IsOwn(*added.back()));
}

ChatManager::Messages ChatManager::GetLatestMsg(int64_t channelId, size_t needCount) const
{
    const Messages& messages = GetChannelData(channelId);
    // min keeps the start inside the list: asked for 5 of 3 messages it returns all 3, asked for 3
    // of 10 the last 3 in their stored order. The result is a new list, but its messages are
    // shared with the store.
    return {messages.end() - static_cast<ptrdiff_t>(std::min(needCount, messages.size())), messages.end()};
}
