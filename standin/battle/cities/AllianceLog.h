#pragma once

#include "protocol/messages/ls/globallist_affairs.h"
#include "protocol/messages/ls/login_log.h"

#include <map>
#include <vector>

namespace standin {

// Of a battle, by alliance: what its cities were given, and what they gave.
struct AllianceLogs {
    enum Template { Given = 602, HandedOut = 603 };
    std::map<int64_t, std::vector<qvio::Shared<qv::GangLogInfo>>> all{};
};

}
