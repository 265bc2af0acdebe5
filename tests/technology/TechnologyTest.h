/*
 * Gives the tests of this folder a logged-in player of rank 2, the ids of units and skins, and a
 * way to name a time from now.
 */
#pragma once

#include "client/core/Session.h"
#include "client/core/time/ServerClock.h"
#include "client/ui/panels/SkeinManager.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/LoggedIn.h"

#include <gmock/gmock.h>

// Somebody of the second rank, with the tables of content/.
class TechnologyTest : public LoggedIn {
protected:
    enum Unit { Infantry = 1001, ScoutCar = 1002, Tank = 1003, Artillery = 1004, Engineers = 1006, Fighter = 1101 };
    enum Skin { Winter = 11, Desert = 31, WinterTank = 32, Night = 41 };
    static constexpr int64_t ForEver = std::numeric_limits<int64_t>::max();

    TechnologyTest() : LoggedIn({.level = 2, .money = 128400, .gem = 2150, .crystal = 40, .rankLevel = 2})
    {
        SkeinManager::LoadPackage(SkeinManager::Icons);
    }

    // Milliseconds on the server's clock: In(1.5) lies 5400000 after now, and fractions such as
    // 0.001 give ends of a few seconds.
    static int64_t In(double hours) { return ServerClock::Now() + static_cast<int64_t>(hours * 3600000); }
};
