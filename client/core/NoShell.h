/*
 * Takes every request made of the UI and does nothing with it. One object is both the shell and
 * its progress bar, so no second object has to be kept alive.
 */
#pragma once

#include "client/core/ILoadingProgressBar.h"
#include "client/core/Shell.h"

// Without a UI nothing is shown, and no box is ever answered.
class NoShell : public Shell, public ILoadingProgressBar {
public:
    void ShowConnectionError(const std::string&) override {}
    // The reference is valid as long as the shell itself.
    ILoadingProgressBar& ProgressBar() override { return *this; }
    void ShowWarning(const std::string&) override {}
    // The callback is dropped uncalled, so whatever waits for the button goes on waiting.
    void ShowMessageBox(const std::string&, const std::string&, const std::string&, std::function<void()>) override {}
    void OpenPanel(const std::string&) override {}
    void LoadPackage(const std::string&) override {}
    void InitPackages() override {}
    bool IsStrongDevice() override { return false; }
    void UploadLastLog() override {}

    void ShowProgress() override {}
    void SetPercentLimit(float) override {}
    void Begin(int32_t) override {}
    void Label(const std::string&) override {}
    void ShowLogo() override {}
    void HideProgress() override {}
};
