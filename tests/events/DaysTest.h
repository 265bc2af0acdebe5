#pragma once

#include "client/core/Session.h"
#include "client/session/login/LobbySession.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/LoggedIn.h"

#include <gmock/gmock.h>

// A role that is logged in, on a day of the servers' calendar.
class DaysTest : public LoggedIn {
protected:
    static constexpr int64_t Minute = 60'000, Hour = 60 * Minute, Day = 24 * Hour;
    static constexpr int64_t NewYear = 1767225600000; // 1 January 2026, 0:00 UTC
    static constexpr int32_t Zone = 8;                // hours

    DaysTest() { LogInAt(NewYear + 9 * Day + 12 * Hour); }

    // In the servers' time zone.
    static void LogInAt(int64_t time)
    {
        LogIn({.level = 12, .gem = 300, .serverTimeWithTimeZone = time - Zone * Hour, .serverTimeOffsetHours = Zone});
    }

    // How many items of a list are on each page of a controller.
    static std::map<int, int> CountPages(Ref<ui::List> list, const char* controller)
    {
        std::map<int, int> pages;
        for (int i = 0; i < list->CountChildren(); i++)
            pages[list->GetChild(i).As<ui::Container>()->GetController(controller)->GetSelectedIndex()]++;
        return pages;
    }
};
