#include "client/session/scenes/ClosingScript.h"

#include "client/core/loading/ResourceLoader.h"
#include "engine/device/Device.h"
#include "engine/device/Screen.h"
#include "engine/files/Files.h"

#include <fmt/format.h>

void ClosingScript::OnCreate()
{
    Device::Quitting().Add(this, &ClosingScript::Quit);
}

void ClosingScript::Quit()
{
    // The client runs in a window on the first monitor, and knows no stereo.
    constexpr int32_t FullScreen = 0, Stereo = 0, Monitor = 0;
    const Vector2 size = Screen::Size();
    Files::Write(Files::DataFolder() / "ScreenSelectorPrefs.txt",
                 fmt::format("{}\n{}\n{}\n{}\n{}\n{}\n", ToInt(size.x), ToInt(size.y), FullScreen, Stereo,
                             int32_t{ResourceLoader::IsHD()}, Monitor));
}
