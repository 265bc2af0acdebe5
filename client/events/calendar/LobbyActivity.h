#pragma once

#include "client/events/Span.h"

#include <vector>

namespace qv {
struct ActivityLobbyCalendar;
}

// An entry of the activities' calendar.
struct LobbyActivity {
    enum Type { e_activity, e_gift, e_randomCard }; // what the row's queryId is

    const qv::ActivityLobbyCalendar* row = nullptr;
    Span span;

    // What goes on on these days. Of entries that are there for roles of other levels, only the player's.
    static std::vector<LobbyActivity> Between(const ServerDate& first, const ServerDate& last);

    // On its bar there is less room for its name.
    std::string GetTitle(bool isShort) const;
};
