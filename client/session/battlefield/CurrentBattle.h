#pragma once

#include "client/names.h"

#include <cstdint>

namespace qv {
struct Battlefield;
}

// The battle that the player is in, enters or was in last.
class CurrentBattle {
public:
    // Of its battlefield; 0 before the first battle.
    static int32_t Id();
    // None when the tables don't know the battlefield.
    static const Battlefield* Row();

    // When the first of its players had a city, as ServerClock::Now; below 1 before, and outside of battles.
    static int64_t FirstPlayerCreateCityTime();
    static void SetFirstPlayerCreateCityTime(int64_t time);
    // Since then: seconds, and the day by the device's calendar, counted from 1. 0 before.
    static int64_t getBattleTime();
    static int32_t getBattleDay();
};
