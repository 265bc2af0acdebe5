#pragma once

#include "client/events/Span.h"

#include <vector>

namespace qv {
struct ActivityBattlefieldCalendar;
struct Battlefield;
}

// A battlefield in the calendar of battles.
struct PlannedBattle {
    const qv::ActivityBattlefieldCalendar* row = nullptr;
    const qv::Battlefield* battlefield = nullptr; // none when the table doesn't know it
    Span span;

    // By how much a first victory there raises the reward; 0: not at all.
    int32_t FirstWin() const;

    using List = std::vector<PlannedBattle>;
    static List All();
    static List On(const ServerDate& day, const List& all);
};
