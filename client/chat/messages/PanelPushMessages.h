#pragma once

#include "client/chat/messages/PushMsgType.h"
#include "client/names.h"

#include <string>

namespace qv {
struct LobbyPushInfo;
}

// The tabs of the list. A config table sorts the kinds.
enum class PushMsgGroup { None, Lobby, Battle, Gang, Other, System, GangEnemy, Affaris, Count };

// What all windows know of push messages.
class PanelPushMessages {
public:
    static PushMsgGroup GetMsgGroup(PushMsgType type);
    // The picture's name.
    static std::string GetMsgSpriteName(PushMsgType type);
    // Empty for kinds that need none.
    static std::string GetTitle(PushMsgType type);
    static std::string GetTitle(const LobbyPushInfo& message);
    static std::string GetTime(const LobbyPushInfo& message);

    // The player looks at what a message tells of: a place in the battle, a gift, spoils.
    static bool HasLook(PushMsgType type);
    static void Look(const LobbyPushInfo& message);
};
