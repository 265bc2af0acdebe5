#pragma once

#include <cstdint>

// The orders that can wait behind a unit's running one. Servers know them by the ids of their commands.
enum QueuedOrder : int32_t { QueuedMove = 2, QueuedEnter = 3, QueuedAttack = 8, QueuedHold = 9, QueuedCapture = 10 };

constexpr bool IsQueueable(int32_t command)
{
    return command == QueuedMove || command == QueuedEnter || command == QueuedAttack || command == QueuedHold ||
           command == QueuedCapture;
}

// The unit stays where it is then: nothing can come after it.
constexpr bool EndsQueue(int32_t command)
{
    return command == QueuedHold || command == QueuedEnter;
}
