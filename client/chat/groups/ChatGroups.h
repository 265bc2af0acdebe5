#pragma once

#include "client/chat/ChatChannels.h"
#include "client/chat/ChatCmdMessage.h"
#include "client/chat/service/ChatService.h"
#include "protocol/messages/common/chat.h"
#include "protocol/messages/common/lobby.h"

#include <deque>
#include <optional>
#include <set>

class ChatManager;

// The small groups that players make for themselves. No server knows who is in one: its clients tell each other, and
// each keeps a file.
class ChatGroups {
public:
    static constexpr int32_t MAX_GOURP_CHANNEL = 40; // private chats and groups together
    static constexpr size_t MAX_SEND_MEMBER = 25;    // of a group, in one command

    ChatGroups(ChatManager& chatManager, ChatChannels& chatChannels) : _chat(chatManager), _channels(chatChannels) {}

    // --- What the player does. False without a connection: he has been told.

    void CreateGroup(const std::string& name);
    bool UpdateGroupName(int64_t channelId, const std::string& name);
    using Roles = std::vector<Shared<SendBirdSearchRoleBean>>;
    bool Invite(int64_t channelId, const Roles& roles);
    bool KickMember(int64_t channelId, const SendBirdSearchRoleBean& role);
    // An owner ends the group.
    void QuitGroup(const ChatChannels::Channel& group);
    // Tells the others who is in it.
    void UpdateInfo(int64_t channelId);

    // --- What the others tell

    // Of those that the player knows to be in it.
    bool IsGroupMember(int64_t channelId, int64_t role) const;
    // Who isn't in the player's own group has to go.
    void SendAway(int64_t channelId, int64_t stranger);
    void AddCmdMessage(const RecvMessageBean& message);
    // Once a frame.
    void HandleCmdMessage();

    // --- What stays

    void OnProfile(const ChatService::Profile& profile);
    void OnGroupJoined(const ChatChannels::Channel& group);
    void OnGroupLeft();

private:
    struct CommandReceived {
        ChatCmdMessage command;
        int64_t sender, toRole;
    };

    bool IsFull() const { return _channels.CountPersonal() >= MAX_GOURP_CHANNEL; }
    // What it says of the group's members depends on the command. `about` is the role that it concerns, or -1.
    void TellMember(const ChannelInfoBean& group, ChatCmdType type, std::vector<int64_t> members, int64_t receiver,
                    int64_t about);
    void Send(const ChatCmdMessage& command, int64_t receiver, int64_t about);
    void GroupNotify(int64_t channelID, const std::string& message);
    void Apply(const CommandReceived& received, std::set<int64_t>& gone);
    void ApplyInvite(const CommandReceived& received);
    void UpdateUserInfo();
    bool CheckIsNewGroup(int64_t id) const;
    void ReadGroups(const std::string& text);
    void ReadMembers(ChannelInfoBean& group) const;
    void SaveLocalChannelMembers() const;

    ChatManager& _chat;
    ChatChannels& _channels;
    std::optional<ChatService::Profile> _userInfo;
    std::deque<CommandReceived> _cmdMsgs;
    double _setCmdTime = 0;
};
