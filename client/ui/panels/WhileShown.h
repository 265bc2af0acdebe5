#pragma once

#include "engine/object/Component.h"

// For what goes on while the player looks, and of which nobody tells: it is asked for again every ten seconds, as long
// as the panel is shown. He doesn't wait for the answer.
//
//     WhileShown(*this, [this] { RequestRanks(Asking::Quietly); });
inline void WhileShown(Component& panel, std::function<void()> ask)
{
    constexpr double LooksAgain = 10; // seconds
    panel.Every(LooksAgain, LooksAgain, [&panel, ask = std::move(ask)] {
        if (panel.IsActive()) ask();
    });
}
