/*
 * Runs small chat groups, whose members tell one another about changes through command messages.
 * What the player does changes the own copy of the group and goes out through TellMember or
 * UpdateInfo. Commands that come in wait in _cmdMsgs until HandleCmdMessage applies them together,
 * after checking who sent them. The groups live in _channels; their ids and names are also saved
 * in the chat profile, members and owners in a file on the device. Until OnProfile has set
 * _userInfo, commands wait and the profile isn't written.
 */
#include "client/chat/groups/ChatGroups.h"

#include "client/chat/ChatLimits.h"
#include "client/chat/ChatManager.h"
#include "client/chat/friends/FriendsManager.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/ui/boxes/Confirm.h"
#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/files/Files.h"
#include "toolkit/design/Format.h"

#include <nlohmann/json.hpp>

#include <algorithm>

using nlohmann::ordered_json;
using Channel = ChatChannels::Channel;

static bool Has(const std::vector<int64_t>& members, int64_t role)
{
    return std::ranges::find(members, role) != members.end();
}

// --- What the player does

// From the time, so that two players rarely make the same.
static int64_t MakeGroupId()
{
    constexpr int64_t From1To1970 = 62135596800000; // milliseconds
    // The device's time becomes units of 100 nanoseconds since the year 1, hence the factor 10000
    // for milliseconds.
    const int64_t ticks = (Clock::DeviceTime() + From1To1970) * 10000;
    // Both halves of the 64 bits are mixed into one 32-bit number, which may be negative.
    const auto folded = static_cast<int32_t>(static_cast<uint32_t>(ticks) ^ static_cast<uint32_t>(ticks >> 32));
    // Widened before abs, because the lowest 32-bit value, -2147483648, has no positive
    // counterpart in 32 bits. The group bits are then set on top.
    return ChatChannels::GROUP_CHANNEL_ID | std::abs(int64_t{folded});
}

void ChatGroups::CreateGroup(const std::string& name)
{
    if (IsFull()) return Tell("Chat_Channel_Tip");
    const auto group = Share(ChannelInfoBean{.channelId = MakeGroupId(),
                                             .channelName = name,
                                             .chanelType = CHAT_CHANNEL_SMALL_GROUP,
                                             .orderId = ServerClock::Now(),
                                             .members = {Session::RoleId()},
                                             .manageID = Session::RoleId()});
    _channels.AddChannel(group, false);
    _channels.SetCurChannelID(group->channelId);
}

// Returns false, with nothing changed, if the group is unknown or the chat isn't connected.
// Otherwise the own copy is renamed first, as the commands, the notice and UpdateInfo are all made
// from it.
bool ChatGroups::UpdateGroupName(int64_t channelId, const std::string& name)
{
    const Channel group = _channels.GetChannel(channelId);
    if (!group || !_chat.CheckIsConnected()) return false;
    group->channelName = name;
    for (const int64_t member : group->members)
        TellMember(*group, ChatCmdType::ChangeRoomName, {}, member, member);
    GroupNotify(channelId, ui::Format(Localization::Get("Chat_Change_Channel_Name"), {ChatManager::RoleName(), name}));
    UpdateInfo(channelId);
    _channels.onChannelsChanged.Raise();
    return true;
}

bool ChatGroups::Invite(int64_t channelId, const Roles& roles)
{
    const Channel group = _channels.GetChannel(channelId);
    if (!group || !_chat.CheckIsConnected()) return false;
    for (const auto& role : roles)
        group->members.push_back(role->roleId);
    for (const auto& role : roles) {
        // The command carries two members, the inviter and the invited; the newcomer learns of
        // others from UpdateInfo.
        TellMember(*group, ChatCmdType::Invite, {Session::RoleId(), role->roleId}, role->roleId, role->roleId);
        GroupNotify(channelId,
                    ui::Format(Localization::Get("Chat_Join_Channel"), {role->roleName(), ChatManager::RoleName()}));
    }
    return true;
}

bool ChatGroups::KickMember(int64_t channelId, const SendBirdSearchRoleBean& role)
{
    const Channel group = _channels.GetChannel(channelId);
    if (!group || !_chat.CheckIsConnected()) return false;
    // Told before the member is erased, so that the one who is sent away hears it too. If 11
    // removes 13 from a group with 12, both get the list {13} and the subject 13: 12 erases him,
    // while 13 finds his own id and drops the tab.
    for (const int64_t member : group->members)
        TellMember(*group, ChatCmdType::KickMember, {role.roleId}, member, role.roleId);
    std::erase(group->members, role.roleId);
    GroupNotify(channelId, ui::Format(Localization::Get("Chat_Kick"), {ChatManager::RoleName(), role.roleName()}));
    UpdateInfo(channelId);
    return true;
}

// An owner who quits ends the group for everybody, so the others get Delete and no notice follows.
// Another member tells the rest that he leaves, and the group's channel as well.
void ChatGroups::QuitGroup(const Channel& group)
{
    const int64_t own = Session::RoleId();
    const bool isOwner = group->manageID == own;
    // Erased first, so that neither the loop nor the list in UpdateInfo contains the player any
    // more.
    std::erase(group->members, own);
    for (const int64_t member : group->members)
        TellMember(*group, isOwner ? ChatCmdType::Delete : ChatCmdType::Leave, {own}, member, isOwner ? -1 : own);
    if (isOwner) return;
    TellMember(*group, ChatCmdType::Leave, {own}, group->channelId, own);
    GroupNotify(group->channelId, ui::Format(Localization::Get("Chat_Leave_Channel"), {ChatManager::RoleName()}));
    UpdateInfo(group->channelId);
}

// --- Commands go out

void ChatGroups::TellMember(const ChannelInfoBean& group, ChatCmdType type, std::vector<int64_t> members,
                            int64_t receiver, int64_t about)
{
    // The player's own copy has been changed by the caller already.
    if (receiver == Session::RoleId()) return;
    // A copy, since the member list and perhaps the owner are replaced for this command, and the
    // group itself must keep its own.
    ChannelInfoBean info = group;
    info.members = std::move(members);
    // Invitations are believed only from a group's owner. On a new device the player doesn't know that he is the one.
    if (type == ChatCmdType::Invite) info.manageID = Session::RoleId();
    Send({type, CHAT_CHANNEL_PRIVATE, info}, receiver, about);
}

// The receiver is the role or the channel to which the message goes. The role that the command is
// about travels in toRoleId, which Apply compares with the own id; -1 stands for nobody in
// particular.
void ChatGroups::Send(const ChatCmdMessage& command, int64_t receiver, int64_t about)
{
    _chat.Send(receiver,
               Share(RecvMessageBean{.fromRoleId = Session::RoleId(),
                                     ._fromName = ChatManager::RoleName(),
                                     .toRoleId = about,
                                     ._message = command.ToText(),
                                     .createTime = ServerClock::Now(),
                                     .msgType = Command,
                                     .fromCampId = 0}),
               command.channelType);
}

// A large group is told in pieces.
void ChatGroups::UpdateInfo(int64_t channelId)
{
    const Channel group = _channels.GetChannel(channelId);
    if (!group) return;
    const auto& members = group->members;
    // If the limit were 50, a group of 120 would go out in 3 pieces with 50, 50 and 20 members.
    // Pieces can be sent on their own because Apply adds the members it reads and doesn't drop the
    // others.
    const size_t pieces = members.size() > MAX_SEND_MEMBER ? members.size() / MAX_SEND_MEMBER + 1 : 1;
    for (size_t i = 0; i < pieces; i++) {
        ChannelInfoBean piece = *group;
        const auto begin = members.begin() + static_cast<ptrdiff_t>(i * MAX_SEND_MEMBER);
        piece.members = {begin, begin + std::min<ptrdiff_t>(members.end() - begin, MAX_SEND_MEMBER)};
        Send({ChatCmdType::UpdateInfo, CHAT_CHANNEL_SMALL_GROUP, piece}, channelId, -1);
    }
    SaveLocalChannelMembers();
}

void ChatGroups::GroupNotify(int64_t channelID, const std::string& message)
{
    _chat.AddSendData(channelID,
                      Share(RecvMessageBean{
                          ._message = message, .createTime = ServerClock::Now(), .msgType = Normal, .fromCampId = 0}));
    // Also brings a new group name into the profile, since UpdateGroupName gives its notice after
    // the renaming.
    UpdateUserInfo();
}

// --- Commands come in

bool ChatGroups::IsGroupMember(int64_t channelId, int64_t role) const
{
    const Channel group = _channels.GetChannel(channelId);
    if (!group || group->chanelType != CHAT_CHANNEL_SMALL_GROUP) return false;
    // An owner of 0 means that he isn't known. The member list may then hold just the player, so
    // any sender counts as a member; otherwise no UpdateInfo could ever complete the list.
    return group->manageID == 0 || Has(group->members, role);
}

// Tells a role outside the group to drop it. His device obeys if it takes this player for the
// owner, and since he is the subject himself, the list sent along isn't used there.
void ChatGroups::SendAway(int64_t channelId, int64_t stranger)
{
    if (const Channel group = _channels.GetChannel(channelId))
        TellMember(*group, ChatCmdType::KickMember, group->members, stranger, stranger);
}

// They are applied together, once none has come for a while.
void ChatGroups::AddCmdMessage(const RecvMessageBean& message)
{
    constexpr size_t MostWaiting = 1000;
    using enum ChatCmdType;
    const auto command = ChatCmdMessage::Read(message._message);
    // Commands that can't be read are dropped, and so are new ones while 1000 are waiting.
    if (!command || _cmdMsgs.size() >= MostWaiting) return;
    const ChatCmdType type = command->type;

    // Those that it makes pointless.
    const auto supersedes = [&](ChatCmdType earlier) {
        // A second renaming replaces the first: of the names A and then B just B is applied.
        // Leaving, removing or ending cancels an invitation to the same group that still waits, if
        // both come from the same sender.
        return type == ChangeRoomName ? earlier == ChangeRoomName
                                      : earlier == Invite && (type == Leave || type == KickMember || type == Delete);
    };
    std::erase_if(_cmdMsgs, [&](const CommandReceived& each) {
        return each.command.info.channelId == command->info.channelId && each.toRole == Session::RoleId() &&
               each.sender == message.fromRoleId && supersedes(each.command.type);
    });
    _cmdMsgs.push_back({*command, message.fromRoleId, message.toRoleId});
    // Each accepted command starts the waiting time again.
    _setCmdTime = Clock::Now();
}

void ChatGroups::HandleCmdMessage()
{
    constexpr double QuietSeconds = 3;
    // Without the profile the groups aren't known yet, and Apply would throw away commands for
    // them. With commands at 10 and 12.5 seconds, both are applied from 15.5 on.
    if (!_userInfo || _cmdMsgs.empty() || Clock::Now() - _setCmdTime < QuietSeconds) return;
    std::set<int64_t> gone; // what was sent before they left doesn't bring them back
    // The queue is emptied before anything is applied, so a command that arrives meanwhile waits
    // for the next round.
    for (const CommandReceived& received : std::exchange(_cmdMsgs, {}))
        RunStep([&] { Apply(received, gone); });
    SaveLocalChannelMembers();
    _channels.onChannelsChanged.Raise();
}

// Only the owner may end a group or send members away, and only members change anything else. Where the player has
// forgotten who the owner is, the first who tells is believed.
void ChatGroups::Apply(const CommandReceived& received, std::set<int64_t>& gone)
{
    const ChannelInfoBean& info = received.command.info;
    const Channel group = _channels.GetChannel(info.channelId);
    // Handled before the group is looked at, because an invitation is for a group that the player
    // doesn't have yet.
    if (received.command.type == ChatCmdType::Invite) return ApplyInvite(received);
    if (!group || group->chanelType != CHAT_CHANNEL_SMALL_GROUP) return;
    const bool isOwner = group->manageID != 0 && received.sender == group->manageID;
    // Leave and KickMember name one role. A list of any other length gives 0, which is then not
    // taken for the sender of a Leave.
    const int64_t subject = info.members.size() == 1 ? info.members[0] : 0;

    switch (received.command.type) {
    case ChatCmdType::Leave:
        // A member can take out himself but nobody else.
        if (subject != received.sender) return;
        std::erase(group->members, subject);
        gone.insert(subject);
        break;
    case ChatCmdType::KickMember:
        if (!isOwner) return;
        // The player himself is sent away: the whole tab goes, and there is no list left to
        // change.
        if (received.toRole == Session::RoleId()) return _channels.DeleteTab(info.channelId);
        std::erase(group->members, subject);
        gone.insert(subject);
        break;
    case ChatCmdType::Delete:
        if (isOwner) _channels.DeleteTab(info.channelId);
        break;
    case ChatCmdType::ChangeRoomName:
        if (!IsGroupMember(info.channelId, received.sender)) return;
        group->channelName = info.channelName;
        UpdateUserInfo();
        break;
    case ChatCmdType::UpdateInfo:
        if (!IsGroupMember(info.channelId, received.sender)) return;
        // Adds without removing, so a piece of a large group or an outdated list can't drop
        // anybody; members go through Leave and KickMember. Duplicates are passed over, and the
        // list stops growing at ChatLimits::Members.
        for (const int64_t member : info.members)
            if (!Has(group->members, member) && !gone.contains(member) && group->members.size() < ChatLimits::Members)
                group->members.push_back(member);
        // An owner once known isn't replaced by what another member says.
        if (group->manageID == 0) group->manageID = info.manageID;
        break;
    default:
        break;
    }
}

void ChatGroups::ApplyInvite(const CommandReceived& received)
{
    const ChannelInfoBean& info = received.command.info;
    // The invitation must be meant for this player and name its sender as the owner, which is how
    // TellMember writes it.
    if (received.toRole != Session::RoleId() || received.sender != info.manageID) return;
    // Whoever is blocked brings nobody into groups. In theirs he still counts: he leaves, removes and ends.
    if (FriendsManager::Instance()->IsInBlack(received.sender)) return;
    // A group that the player already has keeps its name, members and owner.
    if (_channels.GetChannel(info.channelId)) return;
    _channels.AddChannel(Share(info), true);
    _channels.SetCurChannelID(info.channelId);
}

// --- What stays: the service keeps which groups the player is in, the device who else is there.

void ChatGroups::OnProfile(const ChatService::Profile& profile)
{
    // Set before the groups are read, so that CheckIsNewGroup finds them in the profile when they
    // are joined.
    _userInfo = profile;
    ReadGroups(profile.extra);
}

static std::vector<std::string> ReadTexts(const std::string& text)
{
    std::vector<std::string> texts;
    // Parsing without exceptions: bad text gives a value that isn't an array, and so an empty
    // result.
    const auto read = ordered_json::parse(text, nullptr, false);
    if (!read.is_array()) return texts;
    // Something that isn't a text becomes an empty one and isn't left out, as the places of ids
    // and names would shift.
    for (const ordered_json& each : read)
        texts.push_back(each.is_string() ? each.get<std::string>() : "");
    return texts;
}

void ChatGroups::ReadGroups(const std::string& text)
{
    if (text.empty()) return;
    const std::vector<std::string> texts = ReadTexts(text);
    if (texts.empty()) Log::Warning("The list of chat groups can't be read: {}", text);
    // Ids and names alternate, as in ["42", "Team"]. An id at the end without a name is ignored.
    for (size_t i = 0; i + 1 < texts.size(); i += 2) {
        const int64_t id = std::atoll(texts[i].c_str());
        if (!ChatLimits::IsGroupId(id) || _channels.GetChannel(id)) continue;
        const auto group = Share(ChannelInfoBean{.channelId = id,
                                                 .channelName = ChatLimits::Line(texts[i + 1], ChatLimits::Name),
                                                 .chanelType = CHAT_CHANNEL_SMALL_GROUP,
                                                 .orderId = ServerClock::Now()});
        // Members and owner must be in place before the group is added, as commands are judged by
        // them.
        ReadMembers(*group);
        _channels.AddChannel(group, true);
    }
}

void ChatGroups::UpdateUserInfo()
{
    // Before the profile has come, writing would replace the saved groups with an incomplete list.
    if (!_userInfo) return;
    auto groups = ordered_json::array();
    for (const Channel& group : _channels.Groups()) {
        groups.push_back(std::to_string(group->channelId));
        groups.push_back(group->channelName);
    }
    // Broken UTF-8 in a group's name is replaced; by default dump would throw an exception.
    _userInfo = {ChatManager::RoleName(), groups.dump(-1, ' ', false, ordered_json::error_handler_t::replace)};
    _chat.SetProfile(*_userInfo);
}

// Looks into the saved profile and not into _channels, where a group just created or accepted
// already stands. The ids are at the even places.
bool ChatGroups::CheckIsNewGroup(int64_t id) const
{
    if (!_userInfo) return true;
    const std::vector<std::string> texts = ReadTexts(_userInfo->extra);
    for (size_t i = 0; i < texts.size(); i += 2)
        if (texts[i] == std::to_string(id)) return false;
    return true;
}

void ChatGroups::OnGroupJoined(const Channel& group)
{
    // A group from the profile is joined again at each login; its history and its members aren't
    // new then.
    if (!CheckIsNewGroup(group->channelId)) return;
    // A new group with the player as its owner is one he has just made. In another's group he
    // sends the member list, with himself in it.
    if (group->manageID == Session::RoleId())
        group->isLoadHistory = true; // there is none yet
    else
        UpdateInfo(group->channelId);
    _channels.UpdateMessageTimestamp(group->channelId, ServerClock::Now());
    // Done last: from here on CheckIsNewGroup finds the group, and joining it again changes
    // nothing.
    UpdateUserInfo();
}

void ChatGroups::OnGroupLeft()
{
    // The group must be out of _channels by now, since both the profile and the file are written
    // from there.
    UpdateUserInfo();
    SaveLocalChannelMembers();
}

static std::filesystem::path MembersFile()
{
    // One file for each role, so that several roles on a device don't mix their groups.
    return Files::DataFolder() / (std::to_string(Session::RoleId()) + "_chatData.dat");
}

// Without a file the player alone is known, and no owner.
void ChatGroups::ReadMembers(ChannelInfoBean& group) const
{
    group.members = {Session::RoleId()};
    const auto read = ordered_json::parse(Files::Read(MembersFile()).value_or(""), nullptr, false);
    if (!read.is_array()) return;
    for (const ordered_json& entry : read) {
        // A missing key reads as null, which equals no id, so the entry is passed over without an
        // exception.
        if (!entry.is_object() || entry.value("channelId", ordered_json()) != group.channelId) continue;
        const auto owner = entry.value("managerId", ordered_json()), members = entry.value("members", ordered_json());
        // A damaged entry leaves the group as set above, with the player alone and the owner
        // unknown.
        if (!owner.is_number_integer() || !members.is_array()) return;
        group.manageID = owner.get<int64_t>();
        // The saved list replaces the player's own entry, which would otherwise stand there twice.
        group.members.clear();
        for (const ordered_json& member : members)
            if (member.is_number_integer()) group.members.push_back(member.get<int64_t>());
        return;
    }
}

void ChatGroups::SaveLocalChannelMembers() const
{
    // The file is written as a whole, so groups that have been left disappear from it. A group
    // without members is left out, and ReadMembers then starts with the player alone.
    auto groups = ordered_json::array();
    for (const Channel& group : _channels.Groups())
        if (!group->members.empty())
            groups.push_back(
                {{"channelId", group->channelId}, {"members", group->members}, {"managerId", group->manageID}});
    Files::Write(MembersFile(), groups.dump());
}
