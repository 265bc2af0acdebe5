// What players write: sent, received and kept.

#include "client/chat/ChatLimits.h"
#include "client/chat/ChatManager.h"
#include "client/chat/friends/FriendsManager.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/session/login/LobbySession.h"
#include "client/session/player/LobbyRequest.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/player/RemindType.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "engine/Clock.h"
#include "engine/Log.h"
#include "toolkit/design/Format.h"

#include <unicode/uchar.h>
#include <unicode/unistr.h>

#include <algorithm>
#include <bit>

static constexpr int32_t NoHorn = 212, IsBlocked = 225;

static bool Refuse(const std::string& reason)
{
    UIManager::Instance()->ShowErrorMessage(reason);
    return true;
}

static bool RefuseWithCode(int32_t code)
{
    ErrCodeManager::ShowServerError(code);
    return true;
}

static bool IsSameName(const std::string& a, const std::string& b)
{
    return icu::UnicodeString::fromUTF8(a).caseCompare(icu::UnicodeString::fromUTF8(b), U_FOLD_CASE_DEFAULT) == 0;
}

// --- Sending

bool ChatManager::CanSendMsgNow(const std::string& content) const
{
    return !content.empty() && (content != _lastChatMsg || Clock::Now() - _lastChatTime > CHAT_INTERVAL);
}

// Empty when the player may write there.
std::string ChatManager::BanText(const ChannelInfoBean& channel) const
{
    const bool isMuted = _muteChannel.contains(channel.chanelType) || _muteChannel.contains(ChatChannel::End);
    const bool isForbidden = std::ranges::any_of(_forbiddenSpeakList, [&](const ChatService::Ban& ban) {
        return ban.channel == std::to_string(channel.channelId) || ban.channel.find("all") != ban.channel.npos;
    });
    if (!isMuted && !isForbidden) return "";
    const int64_t left = (muteEnd - ServerClock::Now()) / 1000;
    return left > 0 ? ui::Format(Localization::Get("Chat_Mute_Time"), {UtilityTools::SetTimeText(left)})
                    : Localization::Get("Chat_Mute");
}

bool ChatManager::IsRefused(const ChannelInfoBean& channel, const std::string& toRoleName, const std::string& content,
                            bool needCheck) const
{
    const auto friends = FriendsManager::Instance();
    if (channel.chanelType == CHAT_CHANNEL_PRIVATE && friends->IsInBlack(channel.channelId))
        return RefuseWithCode(IsBlocked);
    if (const std::string ban = BanText(channel); !ban.empty()) return Refuse(ban);
    if (channel.channelId == GANG_CHANNEL_ID || channel.channelId == GANG2_CHANNEL_ID)
        return Refuse(Localization::Get("CHAT_NO_GANG"));
    if (!_isConnect) return Refuse(Localization::Get("CHAT_CONNECTING"));
    if (channel.chanelType == CHAT_CHANNEL_LOBBY && Session::RoleData->hornCnt < 1) return RefuseWithCode(NoHorn);
    if (needCheck && service->Filter(content) != content) return Refuse(Localization::Get("Chat_Error"));
    if (!toRoleName.empty() && IsSameName(toRoleName, RoleName()))
        return Refuse(Localization::Get("CHAT_CANNOT_SEND_TO_SELF_ERR"));
    return !toRoleName.empty() && friends->IsInBlack(toRoleName) && RefuseWithCode(IsBlocked);
}

static Vector2D GetCapitalPos()
{
    if (const auto players = PlayerManager::Instance()) {
        if (const auto capital = players->GetCapitalCityAttr()) return capital->pos;
        if (const auto& cities = PlayerManager::MainPlayer()._citiesMine; !cities.empty()) return cities[0]->pos;
    }
    return {-1, -1};
}

Shared<RecvMessageBean> ChatManager::MakeMessage(const ChannelInfoBean& channel, ChatContentType msgType,
                                                 const std::string& content) const
{
    const auto& entry = *Session::EnterBattleData;
    const auto& role = *Session::RoleData;
    const ChatChannel kind = channel.chanelType;
    RecvMessageBean message{
        .channel = static_cast<uint8_t>(Localization::CurLanguage()),
        .fromRoleId = RoleId(),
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
    if (message.fromGangId < 1 || kind == CHAT_CHANNEL_ROOM) {
        message.roomId = channel.channelId;
    } else {
        message._fromGangName = entry._gangName;
        message._fromGangBadge = entry._badgeId;
        message.fromGangFlagLevel = role.honorInfo.gangFlagBean.flagLevel;
    }
    if (kind == CHAT_CHANNEL_PRIVATE || kind == CHAT_CHANNEL_LOBBY) message.toRoleId = channel.channelId;
    if (kind == CHAT_CHANNEL_PRIVATE) message._toName = channel.channelName;
    return Share(std::move(message));
}

bool ChatManager::SendChatMsg(int64_t channelId, const std::string& toRoleName, ChatContentType msgType,
                              const std::string& content, bool needCheck)
{
    const Channel channel = GetChannel(channelId);
    if (content.empty() || !channel || IsRefused(*channel, toRoleName, content, needCheck)) return false;
    if (channel->chanelType == CHAT_CHANNEL_SMALL_GROUP) RefreshGroupIfOld(*channel);
    AddSendData(channelId, MakeMessage(*channel, msgType, content));
    _lastChatMsg = content;
    _lastChatTime = Clock::Now();
    return true;
}

// Who joined long ago may have missed who else is there.
void ChatManager::RefreshGroupIfOld(const ChannelInfoBean& channel)
{
    constexpr int64_t RefreshAge = 259201; // milliseconds
    constexpr size_t ManyMessages = 50;
    const Messages& messages = GetChannelData(channel.channelId);
    if (messages.empty()) return;
    if (messages.size() > ManyMessages || ServerClock::Now() - messages.back()->createTime >= RefreshAge)
        GroupCmdNotify(ChatCmdType::UpdateInfo, channel.channelId, CHAT_CHANNEL_SMALL_GROUP, -1);
}

void ChatManager::AddSendData(int64_t channelId, const Shared<RecvMessageBean>& data)
{
    const Channel channel = GetChannel(channelId);
    if (!channel) return;
    const ChatChannel kind = channel->chanelType;
    if (kind >= CHAT_CHANNEL_PRIVATE) {
        channel->orderId = data->createTime;
        ResetTabs();
    }
    Send(channelId, data, kind);
    store.Echo(channelId, data);
    onReceiveMsg.Raise(channelId, {data});
}

void ChatManager::Send(int64_t channelId, const Shared<RecvMessageBean>& data, ChatChannel kind)
{
    if (!service) return;
    // Other clients send their whole buffer: zeros up to the next power of two, of 128 bytes at least.
    const qvio::Octets bytes = qvio::ToBytes(*data);
    std::vector<uint8_t> content(bytes.View().begin(), bytes.View().end());
    content.resize(std::max<size_t>(std::bit_ceil(content.size()), 128));
    const auto type = kind == CHAT_CHANNEL_PRIVATE ? ChatService::Type::Private : ChatService::Type::Room;
    const int64_t request = service->Send(type, std::to_string(channelId), content);
    if (data->msgType != Command) _messageStatus[request] = data;
}

void ChatManager::OnSent(int64_t request, int32_t result)
{
    const auto found = _messageStatus.find(request);
    if (found == _messageStatus.end()) return;
    const Shared<RecvMessageBean> message = found->second;
    _messageStatus.erase(found);
    if (result == ChatService::Done) {
        message->fromCampId = 0;
        onConfirmed.Raise(message);
        if (message->toRoleId != LOBBY_CHANNEL_ID) return;
        Session::RoleData->hornCnt--;
        LobbyRequest<LobbyReduceMyHornReq>();
    } else if (result == ChatService::Advertising) {
        UpdateMsg(store.Remove(message));
        Refuse(Localization::Get("Chat_Error"));
    }
}

void ChatManager::OnLobbyReduceMyHornRep(const LobbyReduceMyHornRep::Data& reply)
{
    if (reply.retCode != 0) return ErrCodeManager::ShowServerError(NoHorn);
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
    if (const Channel channel = GetChannel(std::atoll(target.c_str())); channel && type == ChatService::Type::Private)
        channel->isLoadHistory = true;
}

// What was said before the login is not new.
void ChatManager::OnContacts(const std::vector<std::string>& contacts)
{
    for (const std::string& contact : contacts) {
        UpdateMessageTimestamp(std::atoll(contact.c_str()), ServerClock::Now());
        service->QueryHistory(ChatService::Type::Private, contact, MAX_ALL_HISTORY_NUM);
    }
}

// Members of a group tell in the game's name what has changed there.
bool ChatManager::IsGroupMember(int64_t channelId, int64_t role) const
{
    const Channel group = GetChannel(channelId);
    if (!group || group->chanelType != CHAT_CHANNEL_SMALL_GROUP) return false;
    return group->manageID == 0 || std::ranges::find(group->members, role) != group->members.end();
}

// Whoever writes can put anything into a message. The service alone knows who it was and when.
void ChatManager::HandleMessage(const ChatService::Message& message, bool isHistory)
{
    constexpr int64_t Tolerance = 60000; // between the clocks of game and service, in milliseconds
    const int64_t sender = std::atoll(message.sender.c_str());
    if (!message.text.empty()) return sender > 0 ? void() : HandleSystemMessage(message);

    qvio::OctetsStream os(message.content);
    const auto data = Share(RecvMessageBean{});
    data->Unmarshal(os);
    const int64_t receiver = std::atoll(message.receiver.c_str());
    const bool isTheirs = data->fromRoleId == sender || (IsOfSystem(*data) && IsGroupMember(receiver, sender));
    if (receiver == SYSTEM_CHANNEL_ID || sender <= 0 || !isTheirs) return;
    if (data->createTime > message.time * 1000 + Tolerance) data->createTime = message.time * 1000;
    for (std::string* name : {&data->_fromName, &data->_fromGangName, &data->_toName})
        *name = ChatLimits::Line(*name, ChatLimits::Name);
    if (data->fromMedals.size() > ChatLimits::Medals) data->fromMedals.clear();
    data->fromCampId = 0;

    if (data->msgType == Command) {
        const Channel group = GetChannel(receiver);
        const bool isNeeded =
            !isHistory || (message.type == ChatService::Type::Room && group && group->members.size() <= 2);
        return isNeeded ? AddCmdMessage(*data) : void();
    }
    data->_message = service->Filter(ChatLimits::Line(data->_message, ChatLimits::Text));
    if (message.type == ChatService::Type::Private)
        HandlePrivateMessage(data);
    else
        HandleRoomMessage(data, receiver, isHistory);
}

void ChatManager::HandleSystemMessage(const ChatService::Message& message)
{
    const int64_t channelId = std::atoll(message.receiver.c_str());
    if (!GetChannel(channelId)) return;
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
    const int64_t partner = isOwn ? data->toRoleId : data->fromRoleId;
    const std::string& name = isOwn ? data->_toName : data->_fromName;
    if (partner <= 0 || (isOwn && name.empty())) return;
    if (partner != RoleId() && FriendsManager::Instance()->IsInBlack(partner)) return;
    if (const Channel channel = GetChannel(partner))
        channel->channelName = name;
    else
        AddChannel(
            Share(ChannelInfoBean{.channelId = partner, .channelName = name, .chanelType = CHAT_CHANNEL_PRIVATE}),
            false);
    HandleSynMessage(partner, data);
}

void ChatManager::HandleRoomMessage(const Shared<RecvMessageBean>& data, int64_t channelId, bool isHistory)
{
    constexpr int64_t RecentMilliseconds = 10000;
    const Channel channel = GetChannel(channelId);
    if (!channel) return;
    const bool isNews = !isHistory && channel->chanelType == CHAT_CHANNEL_SMALL_GROUP && !IsOfSystem(*data);
    const bool isRecent = std::abs(ServerClock::Now() - data->createTime) < RecentMilliseconds;
    // A stranger in the player's own group.
    if (isNews && isRecent && channel->manageID == RoleId() && !IsGroupMember(channelId, data->fromRoleId))
        GroupMemberNotify(*channel, ChatCmdType::KickMember, data->fromRoleId, CHAT_CHANNEL_PRIVATE, data->fromRoleId);
    HandleSynMessage(channelId, data);
}

void ChatManager::HandleSynMessage(int64_t channelId, const Shared<RecvMessageBean>& data)
{
    const Messages added = store.Add(channelId, {data});
    if (added.empty()) return IsOwn(*data) ? ConfirmKnown(channelId, data->createTime) : void();
    onReceiveMsg.Raise(channelId, added);
    const Channel channel = GetChannel(channelId);
    if (!channel) return;
    const int64_t time = added.back()->createTime;
    if (channel->chanelType >= CHAT_CHANNEL_PRIVATE) channel->orderId = std::max(channel->orderId, time);
    const auto known = _maxTImeMap.find(channelId);
    if ((known == _maxTImeMap.end() || known->second < time) && !IsOwn(*added.back())) SetUnreadMsg(channelId);
    if (channel->chanelType >= CHAT_CHANNEL_PRIVATE) ResetTabs();
    UpdateMessageTimestamp(channelId, time);
}

// The connection was lost before the service could say that it had the message.
void ChatManager::ConfirmKnown(int64_t channelId, int64_t time)
{
    for (const auto& message : GetChannelData(channelId))
        if (IsOwn(*message) && message->createTime == time) onConfirmed.Raise(message);
}

ChatManager::Messages ChatManager::GetLatestMsg(int64_t channelId, size_t needCount) const
{
    const Messages& messages = GetChannelData(channelId);
    return {messages.end() - static_cast<ptrdiff_t>(std::min(needCount, messages.size())), messages.end()};
}

void ChatManager::UpdateMsg(int64_t channelId)
{
    onReceiveMsg.Raise(channelId, GetChannelData(channelId));
}

// --- What is new

void ChatManager::UpdateMessageTimestamp(int64_t channelId, int64_t time)
{
    int64_t& newest = _maxTImeMap[channelId];
    newest = std::max(newest, time);
}

void ChatManager::SetUnreadMsg(int64_t channelId)
{
    if (channelId == _curChannelId) return;
    _hasNewMsg[channelId] = true;
    onHasNewChanged.Raise(channelId, true);
}

void ChatManager::SetMsgRead(int64_t channelId)
{
    _hasNewMsg[channelId] = false;
    onHasNewChanged.Raise(channelId, false);
}

bool ChatManager::ChannelHasNew() const
{
    return std::ranges::any_of(_hasNewMsg, [this](const auto& mark) {
        const auto [id, isNew] = mark;
        return isNew && id != _curChannelId && id != SYSTEM_CHANNEL_ID && id != LOBBY_CHANNEL_ID &&
               GetChannelType(id) != CHAT_CHANNEL_BATTLE && CheckChannelEnable(id);
    });
}

// --- Bans

void ChatManager::RequestSelectDisableChat()
{
    LobbyRequest<LobbySelectDisableChatReq>();
}

void ChatManager::OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply)
{
    if (LobbySession::IsSessionLost(reply)) return;
    const uint8_t* muted = reply.remindMap.Get(static_cast<int32_t>(RemindType::ChatMute));
    if (muted && *muted) RequestSelectDisableChat();
}

void ChatManager::OnLobbySelectDisableChatRep(const LobbySelectDisableChatRep::Data& reply)
{
    enum { WorldAndBattle = 1, Everywhere = 2 };
    _muteChannel.clear();
    _clearMunt.Stop();
    muteEnd = ServerClock::Now() + reply.disableChatTime;
    if (reply.disableChatTime <= 0) return;
    if (reply.disableChatType == Everywhere) _muteChannel = {ChatChannel::End};
    if (reply.disableChatType == WorldAndBattle) _muteChannel = {CHAT_CHANNEL_LOBBY, CHAT_CHANNEL_BATTLE};
    _clearMunt = After(static_cast<double>(reply.disableChatTime / 1000), [this] {
        _muteChannel.clear();
        RequestSelectDisableChat();
    });
}
