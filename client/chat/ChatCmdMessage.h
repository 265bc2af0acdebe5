#pragma once

#include "client/chat/ChatChannel.h"

#include <optional>

// How the clients of a small group tell each other what changes in it.
enum class ChatCmdType : int32_t {
    Invite = 0,
    Leave = 1,
    ChangeRoomName = 2,
    KickMember = 3,
    Delete = 4,
    UpdateInfo = 5,
    UpdateInfoEnd = 6,
};

struct ChatCmdMessage {
    ChatCmdType type = ChatCmdType::Invite;
    ChatChannel channelType = CHAT_CHANNEL_PRIVATE; // on which way it travels
    ChannelInfoBean info;

    // As JSON. Anybody may have written what is read: none unless it is a command about a small group.
    std::string ToText() const;
    static std::optional<ChatCmdMessage> Read(const std::string& text);
};
