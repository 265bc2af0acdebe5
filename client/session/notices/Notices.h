#pragma once

#include "client/names.h"
#include "protocol/messages/lobby/battle_notice.h"

#include <vector>

// What the makers tell all players. The device remembers what has been read.
class Notices {
public:
    // Without those that say nothing.
    static std::vector<Shared<VersionNotice>> NewestFirst(const LobbyVersionNoticeRes::Data& reply);
    static bool IsRead(const VersionNotice& notice);
    static void SetRead(const VersionNotice& notice);
};
