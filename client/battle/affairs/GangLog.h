#pragma once

#include "protocol/messages/ls/globallist_affairs.h"

#include <string>
#include <vector>

namespace qv {
struct CityBean;
}

// What an alliance's cities have taken in and given away, in words.
namespace GangLog {

struct Line {
    std::string content;
    int64_t time; // milliseconds since 1970 (UTC)
};
// Those that name the city, the newest first.
std::vector<Line> LinesOf(const qv::CityBean& city, const std::vector<qvio::Shared<qv::GangLogInfo>>& logs);

}
