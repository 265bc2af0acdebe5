#pragma once

#include "client/core/Session.h"
#include "client/session/login/LobbySession.h"
#include "client/session/player/SessionPlayer.h"
#include "tests/fixtures/ClientTest.h"
#include "tests/fixtures/Content.h"

#include <gmock/gmock.h>

// A role that is logged in, on a day of the servers' calendar.
class DaysTest : public ClientTest {
protected:
    static constexpr int64_t Minute = 60'000, Hour = 60 * Minute, Day = 24 * Hour;
    static constexpr int64_t NewYear = 1767225600000; // 1 January 2026, 0:00 UTC
    static constexpr int32_t Zone = 8;                // hours

    DaysTest()
    {
        Object::Make("SessionPlayer")->Add<SessionPlayer>();
        Session::EnterBattleData = Share(EnterBattleFromLobbyReq::Data{.roleId = 7});
        LogInAt(NewYear + 9 * Day + 12 * Hour);
    }

    // In the servers' time zone.
    static void LogInAt(int64_t time)
    {
        Session::RoleData = Share(LobbyLoginRep::Data{.level = 12,
                                                      .gem = 300,
                                                      ._sessionId = "S",
                                                      .serverTimeWithTimeZone = time - Zone * Hour,
                                                      .serverTimeOffsetHours = Zone});
        LobbySession::InitLobbyData(*Session::RoleData);
    }

    // How many items of a list are on each page of a controller.
    static std::map<int, int> CountPages(Ref<ui::List> list, const char* controller)
    {
        std::map<int, int> pages;
        for (int i = 0; i < list->CountChildren(); i++)
            pages[list->GetChild(i).As<ui::Component>()->GetController(controller)->GetSelectedIndex()]++;
        return pages;
    }
};
