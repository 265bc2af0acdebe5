#pragma once

#include <cstdint>

// What the alliances fight for in a battlefield of their league.
class LeagueCup {
public:
    // 1 copper, 2 silver, 3 gold; 0 without a cup.
    static int32_t LevelOf(int32_t battlefield);
    // The page of "Cup_Type": gold, silver, copper, none.
    static int32_t PageOf(int32_t battlefield);
};
