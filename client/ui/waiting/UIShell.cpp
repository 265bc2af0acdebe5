/*
 * Passes what is asked through the Shell interface on to UIManager, SkeinManager and the other UI
 * helpers. It makes itself the current Shell when created and withdraws when destroyed, and it
 * puts an ErrCodeManager on its own object.
 */
#include "client/ui/waiting/UIShell.h"

#include "client/core/LogHandler.h"
#include "client/core/Manager.h"
#include "client/core/NoShell.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "client/ui/waiting/PanelResourceLoading.h"
#include "engine/device/Device.h"

Ref<UIShell> UIShell::Instance()
{
    static Ref<UIShell> instance;
    return GameUtils::AddManager(instance);
}

void UIShell::OnCreate()
{
    Shell::Set(this);
    Owner().Add<ErrCodeManager>();
}

void UIShell::OnDestroy()
{
    // Nobody may reach this object through Shell once it is gone.
    Shell::Set(nullptr);
}

void UIShell::ShowConnectionError(const std::string& code)
{
    UIManager::Instance()->ShowConnectionError(code);
}

void UIShell::ShowWarning(const std::string& text)
{
    Tell("WARNING", text);
}

ILoadingProgressBar& UIShell::ProgressBar()
{
    // Takes the calls while there is no loading screen, so callers always get a valid reference.
    // It is static because that reference outlives this call.
    static NoShell unseen;
    const auto screen = UIManager::Instance()->GetPanelResourceLoading();
    return screen ? static_cast<ILoadingProgressBar&>(*screen) : unseen;
}

void UIShell::ShowMessageBox(const std::string& title, const std::string& text, const std::string& button,
                             std::function<void()> pressed)
{
    // The index of the answer is ignored, and an empty function is skipped.
    UIManager::Instance()->ShowMessageBox(title, text, button, {}, [pressed](int32_t) {
        if (pressed) pressed();
    });
}

void UIShell::OpenPanel(const std::string& panelName)
{
    UIManager::Instance()->OpenPanel(panelName);
}

void UIShell::LoadPackage(const std::string& package)
{
    SkeinManager::LoadPackage(package);
}

void UIShell::InitPackages()
{
    SkeinManager::InitPackages();
}

bool UIShell::IsStrongDevice()
{
    const LowDeviceData low = SkeinManager::LoadLowDeviceData();
    const bool isListed = std::ranges::count(low.LowerDeviceList, Device::Model()) > 0;
    // Both must hold. With a LeastMemory of 3000, a device with exactly 3000 is strong, but a
    // listed one with 8000 is not.
    return Device::MemoryInMegabytes() >= low.LeastMemory && !isListed;
}

void UIShell::UploadLastLog()
{
    LogHandler::UploadLastLog(LogHandleType::dwn);
}
