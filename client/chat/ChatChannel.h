#pragma once

#include "client/names.h"
#include "protocol/codec/Shared.h"

#include <cstdint>
#include <string>
#include <vector>

enum ChatChannel : int32_t {
    CHAT_CHANNEL_LOBBY = 0, // the whole world
    CHAT_CHANNEL_BATTLE = 1,
    CHAT_CHANNEL_GANG = 2,  // the lobby's alliance
    CHAT_CHANNEL_GANG2 = 3, // the alliance on the battlefield
    CHAT_CHANNEL_PRIVATE = 4,
    CHAT_CHANNEL_SMALL_GROUP = 5,
    CHAT_CHANNEL_ROOM = 6, // of the lobby, before a battle
    CHAT_CHANNEL_SYSTEM = 7,
    End = 8, // none, or all
};

// A channel of the player. Windows hold the manager's own records and change them in place.
struct ChannelInfoBean {
    int64_t channelId = 0;   // a private chat has the other role's id
    std::string channelName; // of a private chat or a group; the others are named after their kind
    ChatChannel chanelType = CHAT_CHANNEL_LOBBY;
    int64_t orderId = 0;          // larger ones come first
    std::vector<int64_t> members; // of a small group, its owner first
    int32_t unReadNum = 0;
    int64_t manageID = 0; // the owner of a small group; 0 when nobody knows
    bool isLoadHistory = false;

    // Of a small group: who may invite, rename and end it.
    int64_t Owner() const { return manageID > 0 ? manageID : members.empty() ? 0 : members.front(); }
};
