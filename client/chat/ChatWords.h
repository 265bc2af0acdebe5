#pragma once

#include "client/names.h"
#include "protocol/messages/common/chat.h"
#include "toolkit/design/Format.h"

enum ChatContentType : int32_t { Normal = 1, Position = 2, System = 3, Command = 4, GangMarking = 5 };

// How a message reads, with links to what it tells of. Nothing that others wrote is a mark by itself.
struct ChatWords {
    // Empty when it tells of a place that nobody knows.
    static ui::Marked Of(const RecvMessageBean& message);
};
