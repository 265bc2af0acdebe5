/*
 * Quits the client and compares the settings file that ClosingScript leaves behind, whose first
 * two lines are the screen's width and height.
 */
#include "client/session/scenes/ClosingScript.h"

#include "client/core/loading/ResourceLoader.h"
#include "engine/device/Device.h"
#include "engine/device/Screen.h"
#include "engine/files/Files.h"
#include "tests/engine/EngineTest.h"

#include <unistd.h>

using ClosingScriptTest = EngineTest;

TEST_F(ClosingScriptTest, TheScreensSettingsStayBehind)
{
    const auto before = Files::DataFolder();
    // The process id keeps runs at the same time out of each other's folder. The old folder is put
    // back at the end.
    Files::SetDataFolder(std::filesystem::temp_directory_path() / ("formats-" + std::to_string(::getpid())));
    Screen::SetSize({1920, 1080});
    ResourceLoader::SetIsHD(true);
    Object::Make("client")->Add<ClosingScript>();
    Device::Quitting().Raise();
    EXPECT_EQ(Files::Read(Files::DataFolder() / "ScreenSelectorPrefs.txt"), "1920\n1080\n0\n0\n1\n0\n");
    std::filesystem::remove_all(Files::DataFolder());
    Files::SetDataFolder(before);
}
