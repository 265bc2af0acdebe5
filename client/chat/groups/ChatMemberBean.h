#pragma once

#include "client/names.h"
#include "protocol/messages/common/lobby.h"

// A role in the lists of chat groups.
struct ChatMemberBean {
    Shared<SendBirdSearchRoleBean> roleInfo;
    int32_t relation = 0; // to the player, on the battlefield; 0 when it isn't known
    int32_t index = 0;    // among the group's members
};
