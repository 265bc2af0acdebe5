#pragma once

#include "protocol/messages/lobby/common.h"

namespace standin {

// What the lobby's regular answer reminds a client of: the keys of its red points. Whoever knows says yes or no each
// time.
enum class Reminder : int32_t {
    NewMember = 7,
    Mail = 9,
    BattleReward = 10,
    MonthCard = 35,
    SkinSet = 38,
    Marquee = 39,
    UnitLevel = 40,
    Officer = 42,
};

inline void Remind(qv::LobbySynPoolRep::Data& reply, Reminder reminder, bool isThere)
{
    reply.remindMap[static_cast<int32_t>(reminder)] = isThere;
}

// Windows that the lobby lets pop up next.
struct Prompts : std::vector<int32_t> {};

}
