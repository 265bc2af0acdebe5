/*
 * Holds the one pointer through which loading code reaches the UI. It starts at a shell whose
 * methods do nothing, so Current() gives a usable object before Set is called and again after
 * Set(nullptr).
 */
#include "client/core/LoadingShell.h"

namespace {

class NoBar : public ILoadingProgressBar {
public:
    void ShowProgress() override {}
    void SetPercentLimit(float) override {}
    void Begin(int32_t) override {}
    void Label(const std::string&) override {}
    void ShowLogo() override {}
    void HideProgress() override {}
};

class NoShell : public LoadingShell {
public:
    ILoadingProgressBar& ProgressBar() override { return bar; }
    void ShowMessageBox(const std::string&, const std::string&, const std::string&, std::function<void()>) override {}
    void LoadPackage(const std::string&) override {}
    void InitPackages() override {}
    bool IsStrongDevice() override { return false; }
    void UploadLastLog(const std::string&) override {}
    void OnReConnectInBattle() override {}

private:
    NoBar bar;
};

NoShell none;
LoadingShell* current = &none;

}

LoadingShell& LoadingShell::Current()
{
    return *current;
}

void LoadingShell::Set(LoadingShell* shell)
{
    // The shell is not owned here: whoever set it takes it away with Set(nullptr) before
    // destroying it.
    current = shell ? shell : &none;
}
