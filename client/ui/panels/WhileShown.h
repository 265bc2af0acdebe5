#pragma once

#include "engine/object/Component.h"

// For what a manager keeps and a panel shows, and of which nobody tells: it is asked for again every ten seconds, as
// long as the panel is shown. What a panel asks for itself with AskToShow needs none of this.
//
//     WhileShown(*this, [] { FriendsManager::Instance()->RequestFriendList(); });
inline void WhileShown(Component& panel, std::function<void()> ask)
{
    constexpr double LooksAgain = 10; // seconds
    panel.Every(LooksAgain, LooksAgain, [&panel, ask = std::move(ask)] {
        if (panel.IsActive()) ask();
    });
}
