// Private chats and small groups. No server knows who is in a group: its clients tell each other, and each keeps a
// file.

#include "client/chat/ChatLimits.h"
#include "client/chat/ChatManager.h"
#include "client/chat/friends/FriendsManager.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/session/player/LobbyRequest.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/files/Files.h"
#include "toolkit/design/Format.h"

#include <nlohmann/json.hpp>

#include <algorithm>

using nlohmann::ordered_json;

// Opens private chats and runs small groups. A change made by the player goes out as a
// ChatCmdMessage packed into a message of type Command, sent to one person by GroupMemberNotify or
// to a whole group by GroupCmdNotify. Commands from others wait in _cmdMsgs until HandleCmdMessage
// applies them to the channels in _channelInfos. The profile at the service holds ids and names of
// the groups, a file holds members and owner, and ReadGroups puts the two together. No command is
// applied before the profile has arrived.
static constexpr int32_t IsBlockedThere = 221, IsBlockedHere = 225;

static bool Has(const std::vector<int64_t>& members, int64_t role)
{
    return std::ranges::find(members, role) != members.end();
}

// --- Private chats

void ChatManager::ChatPrivate(const std::string& targetRoleName, int64_t targetRoleId)
{
    // An id from 0 up opens the chat at once. Otherwise the name is kept in _privateRoleName while
    // the lobby looks up the id, and OnLobbyGetRoleBaseInfoByNameRep goes on from there.
    if (targetRoleId >= 0) return StartPrivateMessage(targetRoleId, targetRoleName);
    _privateRoleName = targetRoleName;
    LobbyRequestAndWait<LobbyGetRoleBaseInfoByNameReq>({._roleName = targetRoleName});
}

void ChatManager::OnLobbyGetRoleBaseInfoByNameRep(const LobbyGetRoleBaseInfoByNameRep::Data& reply)
{
    // The kept name marks a request of this class as open. Without it the reply is not ours, and
    // the waiting display must not be ended for whoever did ask.
    if (_privateRoleName.empty()) return; // somebody else has asked
    UIManager::Instance()->EndWaiting();
    // Taking the name out also closes the request, on failure too, so that a later reply to
    // somebody else is not mistaken for this one.
    const std::string name = std::exchange(_privateRoleName, {});
    if (reply.retCode != 0) return ErrCodeManager::ShowServerError(reply.retCode);
    if (reply.isInBlackList) return ErrCodeManager::ShowServerError(IsBlockedThere);
    StartPrivateMessage(reply.targetRoleId, name);
}

void ChatManager::StartPrivateMessage(int64_t user, const std::string& roleName)
{
    // Both tests come before a channel is touched, so a refused chat leaves no empty tab behind.
    if (FriendsManager::Instance()->IsInBlack(user)) return ErrCodeManager::ShowServerError(IsBlockedHere);
    if (!_isConnect) return UIManager::Instance()->ShowErrorMessage(Localization::Get("CHAT_CONNECTING"));
    // The id of a private channel is the role id of the partner. A chat that exists is kept with
    // its messages and only takes the name given now, since a role may have been renamed.
    if (const Channel channel = GetChannel(user))
        channel->channelName = roleName;
    else
        AddChannel(
            Share(ChannelInfoBean{.channelId = user, .channelName = roleName, .chanelType = CHAT_CHANNEL_PRIVATE}),
            false);
    SetCurChannelID(user);
    OpenChat();
}

// --- Groups

// From the time, so that two players rarely make the same.
static int64_t MakeGroupId()
{
    constexpr int64_t From1To1970 = 62135596800000; // milliseconds
    // Milliseconds since 1970 are shifted to count from year 1 and then turned into units of 100
    // nanoseconds, 10000 to the millisecond.
    const int64_t ticks = (Clock::DeviceTime() + From1To1970) * 10000;
    // Both halves of the 64 bits are mixed into 32, so the quickly changing low half always has
    // its part in the id.
    const auto folded = static_cast<int32_t>(static_cast<uint32_t>(ticks) ^ static_cast<uint32_t>(ticks >> 32));
    // The widening comes before abs: the lowest 32-bit value, -2147483648, has no positive
    // counterpart in 32 bits but becomes 2147483648 in 64. The bits of GROUP_CHANNEL_ID are then
    // set on top.
    return ChatManager::GROUP_CHANNEL_ID | std::abs(int64_t{folded});
}

// Private chats and small groups share one limit, so many open private chats can also keep the
// player from creating or joining a group. Rooms of other kinds don't count.
bool ChatManager::IsFull() const
{
    const auto isPersonal = [](const auto& each) {
        return each.second->chanelType == CHAT_CHANNEL_PRIVATE || each.second->chanelType == CHAT_CHANNEL_SMALL_GROUP;
    };
    return std::ranges::count_if(_channelInfos, isPersonal) >= MAX_GOURP_CHANNEL;
}

// True means stop, and the player has been told. ApplyInvite asks IsFull instead, because there
// the player has done nothing that needs an answer.
bool ChatManager::CheckIsMaxChannel() const
{
    if (!IsFull()) return false;
    UIManager::Instance()->ShowErrorMessage(Localization::Get("Chat_Channel_Tip"));
    return true;
}

void ChatManager::CreateGroup(const std::string& name)
{
    if (CheckIsMaxChannel()) return;
    // The creator starts as the only member and as manageID. OnGroupJoined recognises an own new
    // group by that manageID and then neither expects a history nor announces himself.
    const auto group = Share(ChannelInfoBean{.channelId = MakeGroupId(),
                                             .channelName = name,
                                             .chanelType = CHAT_CHANNEL_SMALL_GROUP,
                                             .orderId = ServerClock::Now(),
                                             .members = {RoleId()},
                                             .manageID = RoleId()});
    AddChannel(group, false);
    SetCurChannelID(group->channelId);
    ResetTabs();
}

void ChatManager::UpdateGroupName(int64_t channelId, const std::string& name)
{
    const Channel group = GetChannel(channelId);
    if (!group) return;
    group->channelName = name;
    ChannelInfoBean info = *group;
    // A command for a new name needs no members, so the copy drops them and the message stays
    // short. The loop below still runs over the list of the group itself.
    info.members.clear();
    for (const int64_t member : group->members)
        GroupMemberNotify(info, ChatCmdType::ChangeRoomName, member, CHAT_CHANNEL_PRIVATE, member);
    // Besides the visible line this stores the new name in the profile and sends the member list
    // to the room, as the last argument asks for it.
    GroupNotify(channelId, ui::Format(Localization::Get("Chat_Change_Channel_Name"), {RoleName(), name}), true);
    ResetTabs();
}

void ChatManager::QuitGroup(int64_t channelId)
{
    const Channel group = GetChannel(channelId);
    if (!group) return;
    if (group->chanelType == CHAT_CHANNEL_SMALL_GROUP) {
        const bool isOwner = group->manageID == RoleId();
        // The player is taken out first, so that neither the loop below nor the list that
        // GroupNotify sends still contains him.
        std::erase(group->members, RoleId());
        ChannelInfoBean info = *group;
        // The command names just the one who goes: on the other side Apply accepts a Leave only if
        // its single member is the sender.
        info.members = {RoleId()};
        // When the owner goes the group ends for everybody, as nobody else could send members
        // away. When another member goes, the rest stay and get a line about it.
        const ChatCmdType command = isOwner ? ChatCmdType::Delete : ChatCmdType::Leave;
        for (const int64_t member : group->members)
            GroupMemberNotify(info, command, member, CHAT_CHANNEL_PRIVATE, isOwner ? -1 : RoleId());
        if (!isOwner) GroupNotify(channelId, ui::Format(Localization::Get("Chat_Leave_Channel"), {RoleName()}), true);
    }
    // This comes last, because GroupNotify and GroupCmdNotify look the channel up again and would
    // do nothing without it.
    LeaveChannel(channelId);
}

// Its room has been left already.
void ChatManager::DeleteGroup(int64_t channelId)
{
    if (CheckIsPrivateChannel(channelId) && service) service->ForgetContact(std::to_string(channelId));
    DeleteTab(channelId);
    ResetTabs();
}

// --- Commands go out

void ChatManager::GroupMemberNotify(const ChannelInfoBean& info, ChatCmdType cmdType, int64_t channelID,
                                    ChatChannel channelType, int64_t toRoleID)
{
    // For commands to single members the channel is the role id of the receiver. Callers run over
    // the whole member list, and this line leaves out the player himself.
    if (channelID == RoleId()) return;
    const ChatCmdMessage command{cmdType, channelType, info};
    const RecvMessageBean message{.fromRoleId = RoleId(),
                                  ._fromName = RoleName(),
                                  .toRoleId = toRoleID,
                                  ._message = command.ToText(),
                                  .createTime = ServerClock::Now(),
                                  .msgType = Command,
                                  .fromCampId = 0};
    Send(channelID, Share(message), channelType);
}

void ChatManager::GroupCmdNotify(ChatCmdType cmdType, int64_t channelID, ChatChannel channelType, int64_t toRoleID)
{
    const Channel group = GetChannel(channelID);
    if (!group) return;
    const auto& members = group->members;
    // Only the list of UpdateInfo may be cut, since the receiver adds up what comes in. Other
    // commands carry a meaning in their members and go out whole.
    const bool isInPieces = cmdType == ChatCmdType::UpdateInfo && members.size() > MAX_SEND_MEMBER;
    const size_t pieces = isInPieces ? members.size() / MAX_SEND_MEMBER + 1 : 1;
    for (size_t i = 0; i < pieces; i++) {
        ChannelInfoBean piece = *group;
        const auto begin = members.begin() + static_cast<ptrdiff_t>(i * MAX_SEND_MEMBER);
        const ptrdiff_t left = members.end() - begin;
        // Each piece is a full copy of the group with a part of its members. If the limit were 50,
        // a group of 120 would go out as 50, 50 and 20; min keeps the last piece from running past
        // the end.
        if (isInPieces) piece.members = {begin, begin + std::min<ptrdiff_t>(left, MAX_SEND_MEMBER)};
        GroupMemberNotify(piece, cmdType, channelID, channelType, toRoleID);
    }
    // Callers have often changed the list just before, so it is written to the device here as
    // well.
    SaveLocalChannelMembers();
}

void ChatManager::GroupNotify(int64_t channelID, const std::string& message, bool needSendCmd)
{
    // No sender is set, so this reads as a line of the game and not of the player. The receiving
    // side takes such a line only from a member of the group.
    AddSendData(channelID,
                Share(RecvMessageBean{
                    ._message = message, .createTime = ServerClock::Now(), .msgType = Normal, .fromCampId = 0}));
    UpdateUserInfo();
    if (needSendCmd) GroupCmdNotify(ChatCmdType::UpdateInfo, channelID, CHAT_CHANNEL_SMALL_GROUP, -1);
}

// --- Commands come in

// They are applied together, once none has come for a while.
void ChatManager::AddCmdMessage(const RecvMessageBean& message)
{
    constexpr size_t MostWaiting = 1000;
    const auto command = ChatCmdMessage::Read(message._message);
    // The limit is tested before anything is removed: with 1000 commands waiting, a new one is
    // dropped even if it would have replaced an old one.
    if (!command || _cmdMsgs.size() >= MostWaiting || FriendsManager::Instance()->IsInBlack(message.fromRoleId)) return;

    // Those that it makes pointless.
    using enum ChatCmdType;
    const ChatCmdType type = command->type;
    const auto supersedes = [&](ChatCmdType earlier) {
        return type == ChangeRoomName ? earlier == ChangeRoomName
                                      : earlier == Invite && (type == Leave || type == KickMember || type == Delete);
    };
    // Only commands of the same sender for the same group that were addressed to this player are
    // removed. If the owner invites him and sends him away before the queue is applied, the
    // invitation goes and KickMember alone remains, which finds no group and does nothing.
    std::erase_if(_cmdMsgs, [&](const CommandReceived& each) {
        return each.command.info.channelId == command->info.channelId && each.toRole == RoleId() &&
               each.sender == message.fromRoleId && supersedes(each.command.type);
    });
    _cmdMsgs.push_back({*command, message.fromRoleId, message.toRoleId});
    // Each accepted command starts the wait anew, so a burst is applied in one go after its last
    // one.
    _setCmdTime = Clock::Now();
}

void ChatManager::HandleCmdMessage()
{
    constexpr double QuietSeconds = 3;
    // The profile has to be there first, since the groups that commands refer to are created from
    // it. Until then the queue just grows up to its limit.
    if (!_userInfo || _cmdMsgs.empty() || Clock::Now() - _setCmdTime < QuietSeconds) return;
    std::set<int64_t> gone; // what was sent before they left doesn't bring them back
    // The queue is emptied before the first command runs, so that whatever arrives meanwhile goes
    // into a fresh one and does not disturb this loop.
    for (const CommandReceived& received : std::exchange(_cmdMsgs, {}))
        RunStep([&] { Apply(received, gone); });
    // File and tabs are brought up to date once for the whole batch, not for each command.
    SaveLocalChannelMembers();
    ResetTabs();
}

// Only the owner may end a group or send members away, and only members change anything else. Where the player has
// forgotten who the owner is, the first who tells is believed.
void ChatManager::Apply(const CommandReceived& received, std::set<int64_t>& gone)
{
    const ChannelInfoBean& info = received.command.info;
    const Channel group = GetChannel(info.channelId);
    // An invitation is the one command for a group that isn't known yet, so it leaves before the
    // test for an existing group.
    if (received.command.type == ChatCmdType::Invite) return ApplyInvite(received);
    if (!group || group->chanelType != CHAT_CHANNEL_SMALL_GROUP) return;
    // An owner of 0 means unknown and matches nobody. KickMember and Delete are therefore ignored
    // until an UpdateInfo has filled in the owner.
    const bool isOwner = group->manageID != 0 && received.sender == group->manageID;
    // Leave and KickMember concern exactly one role. With no member or several the subject is 0,
    // which differs from the sender of a Leave.
    const int64_t subject = info.members.size() == 1 ? info.members[0] : 0;

    switch (received.command.type) {
    case ChatCmdType::Leave:
        if (subject != received.sender) return;
        std::erase(group->members, subject);
        // If the same batch holds a later UpdateInfo from a member whose list still has this role,
        // the entry in gone keeps it out.
        gone.insert(subject);
        break;
    case ChatCmdType::KickMember:
        if (!isOwner) return;
        // The one who is sent away gets the command addressed to him and leaves; the others only
        // strike him from their lists.
        if (received.toRole == RoleId()) return LeaveChannel(info.channelId);
        std::erase(group->members, subject);
        gone.insert(subject);
        break;
    case ChatCmdType::Delete:
        if (isOwner) LeaveChannel(info.channelId);
        break;
    case ChatCmdType::ChangeRoomName:
        if (!IsGroupMember(info.channelId, received.sender)) return;
        group->channelName = info.channelName;
        UpdateUserInfo();
        break;
    case ChatCmdType::UpdateInfo:
        if (!IsGroupMember(info.channelId, received.sender)) return;
        // Lists are only added to, never shortened, because each may be one piece of several or
        // older than what is known here. Removal is left to Leave and KickMember. The size is
        // tested for each new member, so the limit holds across all pieces.
        for (const int64_t member : info.members)
            if (!Has(group->members, member) && !gone.contains(member) && group->members.size() < ChatLimits::Members)
                group->members.push_back(member);
        // An owner who is known is never replaced, whatever a later list says.
        if (group->manageID == 0) group->manageID = info.manageID;
        break;
    default:
        break;
    }
}

void ChatManager::ApplyInvite(const CommandReceived& received)
{
    const ChannelInfoBean& info = received.command.info;
    // The invitation must be addressed to this player and come from the role it names as owner. A
    // group he is already in is left as it is, so a repeated invitation can't overwrite its name
    // or members.
    if (received.toRole != RoleId() || GetChannel(info.channelId) || received.sender != info.manageID) return;
    if (IsFull()) return;
    const auto group = Share(info);
    AddChannel(group, true);
    // Who is writing stays where he is.
    if (_openUICount == 0)
        SetCurChannelID(info.channelId);
    else
        SetUnreadMsg(info.channelId);
}

// --- What stays: the service keeps which groups the player is in, the device who else is there.

void ChatManager::OnProfile(const std::string& user, const ChatService::Profile& profile)
{
    if (user != std::to_string(RoleId())) return;
    // The profile is kept before its groups are added, so that CheckIsNewGroup finds them in it
    // and joining them again announces nothing.
    _userInfo = profile;
    ReadGroups(profile.extra);
}

static std::vector<std::string> ReadTexts(const std::string& text)
{
    std::vector<std::string> texts;
    // With exceptions turned off, broken text gives a discarded value, which is no array and so
    // ends as an empty list.
    const auto read = ordered_json::parse(text, nullptr, false);
    if (!read.is_array()) return texts;
    for (const ordered_json& each : read)
        texts.push_back(each.is_string() ? each.get<std::string>() : "");
    // An entry that is no string becomes an empty text and is not skipped, because the list is
    // read in pairs and a gap would shift every name onto the wrong id.
    return texts;
}

void ChatManager::ReadGroups(const std::string& text)
{
    if (text.empty()) return;
    const std::vector<std::string> texts = ReadTexts(text);
    if (texts.empty()) Log::Warning("The list of chat groups can't be read: {}", text);
    // Id and name alternate. The condition asks for both, so of five texts the first four make two
    // pairs and the last is ignored.
    for (size_t i = 0; i + 1 < texts.size(); i += 2) {
        const int64_t id = std::atoll(texts[i].c_str());
        if (!ChatLimits::IsGroupId(id) || GetChannel(id)) continue;
        const auto group = Share(ChannelInfoBean{.channelId = id,
                                                 .channelName = ChatLimits::Line(texts[i + 1], ChatLimits::Name),
                                                 .chanelType = CHAT_CHANNEL_SMALL_GROUP,
                                                 .orderId = ServerClock::Now()});
        // Members are filled in before the channel is added, as joining may already need to know
        // the owner.
        ReadMembers(*group);
        AddChannel(group, true);
    }
}

void ChatManager::UpdateUserInfo()
{
    // Without a profile from the service nothing is sent: the list here could still lack groups,
    // and sending it would overwrite the stored one.
    if (!_userInfo || !service) return;
    auto groups = ordered_json::array();
    for (const auto& [id, channel] : _channelInfos)
        if (channel->chanelType == CHAT_CHANNEL_SMALL_GROUP) {
            groups.push_back(std::to_string(id));
            groups.push_back(channel->channelName);
        }
    // Names come from other players and may hold broken UTF-8, on which dump would throw by
    // default. Here such bytes are replaced, and the rest of the list survives.
    _userInfo = {RoleName(), groups.dump(-1, ' ', false, ordered_json::error_handler_t::replace)};
    service->SetProfile(*_userInfo);
}

bool ChatManager::CheckIsNewGroup(int64_t id) const
{
    // As long as no profile is known, each group counts as new.
    if (!_userInfo) return true;
    const std::vector<std::string> texts = ReadTexts(_userInfo->extra);
    // Only the even places hold ids, so a group that is named like a number is not taken for one.
    for (size_t i = 0; i < texts.size(); i += 2)
        if (texts[i] == std::to_string(id)) return false;
    return true;
}

void ChatManager::OnGroupJoined(const Channel& group)
{
    // A group from the profile is joined again after each login, and the others know the player
    // already. Only a first join goes on.
    if (!CheckIsNewGroup(group->channelId)) return;
    if (group->manageID == RoleId())
        group->isLoadHistory = true; // there is none yet
    else
        GroupCmdNotify(ChatCmdType::UpdateInfo, group->channelId, CHAT_CHANNEL_SMALL_GROUP, -1);
    UpdateMessageTimestamp(group->channelId, ServerClock::Now());
    // This writes the group into the profile, after which CheckIsNewGroup says no. It must
    // therefore come after the test above.
    UpdateUserInfo();
}

static std::filesystem::path MembersFile()
{
    // The role id is part of the name, so several roles on one device keep their lists apart.
    return Files::DataFolder() / (std::to_string(ChatManager::RoleId()) + "_chatData.dat");
}

// Without a file the player alone is known, and no owner.
void ChatManager::ReadMembers(ChannelInfoBean& group) const
{
    // Set before the file is read, so that each early return below leaves a usable group.
    group.members = {RoleId()};
    const auto read = ordered_json::parse(Files::Read(MembersFile()).value_or(""), nullptr, false);
    if (!read.is_array()) return;
    for (const ordered_json& entry : read) {
        // A missing key yields null, which equals no id, so the entry is passed over. Asking for a
        // key of something that is no object would throw, hence the first test.
        if (!entry.is_object() || entry.value("channelId", ordered_json()) != group.channelId) continue;
        const auto owner = entry.value("managerId", ordered_json()), members = entry.value("members", ordered_json());
        if (!owner.is_number_integer() || !members.is_array()) return;
        group.manageID = owner.get<int64_t>();
        group.members.clear();
        for (const ordered_json& member : members)
            if (member.is_number_integer()) group.members.push_back(member.get<int64_t>());
        return;
    }
}

void ChatManager::SaveLocalChannelMembers() const
{
    auto groups = ordered_json::array();
    // The file is written anew from the channels that exist, so a group that was left disappears
    // from it by itself.
    for (const auto& [id, channel] : _channelInfos)
        if (channel->chanelType == CHAT_CHANNEL_SMALL_GROUP && !channel->members.empty())
            groups.push_back({{"channelId", id}, {"members", channel->members}, {"managerId", channel->manageID}});
    Files::Write(MembersFile(), groups.dump());
}
