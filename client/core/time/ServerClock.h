#pragma once

#include <cstdint>

// The servers' time, which goes on by itself after each login, whatever the player does to the device's clock. In
// milliseconds.
class ServerClock {
public:
    // Since 1970 (UTC).
    static int64_t Now();
    // The same moment as the servers' calendar shows it to players.
    static int64_t Calendar();
    static void Set(int64_t now);
};
