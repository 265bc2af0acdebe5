/*
 * Sends the width of a notch as text and checks when it replaces the margin in SystemInfoConfig.
 */
#include "client/session/player/PlayerShortcuts.h"
#include "client/core/SystemInfoConfig.h"
#include "engine/device/Screen.h"
#include "tests/fixtures/ClientTest.h"

using PlayerShortcutsTest = ClientTest;

TEST_F(PlayerShortcutsTest, OnlyAWideScreenMakesRoomForItsNotch)
{
    const struct {
        Vector2 screen;
        const char* message;
        int32_t kept;
    } cases[] = {{{1920, 1080}, "88", 88},
                 {{1200, 1080}, "88", 5},
                 {{1920, 1080}, "0", 5},
                 {{1920, 1080}, "-5", 5},
                 {{1920, 1080}, "abc", 5}};
    for (const auto& each : cases) {
        Screen::SetSize(each.screen);
        SystemInfoConfig::bandgWidthSize = 5;
        GameUtils::SetCutountMode(each.message);
        EXPECT_EQ(SystemInfoConfig::bandgWidthSize, each.kept) << each.message;
    }
    // The width is shared by the whole client, so it goes back to 0.
    SystemInfoConfig::bandgWidthSize = 0;
}
