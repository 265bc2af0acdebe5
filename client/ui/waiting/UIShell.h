#pragma once

#include "client/core/Shell.h"

// Gives the network and the loading what they ask of the UI, for as long as it lives.
class UIShell : public Shell {
public:
    UIShell();
    ~UIShell() override;

    void ShowConnectionError(const std::string& code) override;
    void ShowWarning(const std::string& text) override;

    ILoadingProgressBar& ProgressBar() override;
    void ShowMessageBox(const std::string& title, const std::string& text, const std::string& button,
                        std::function<void()> pressed, const std::string& other,
                        std::function<void()> otherPressed) override;
    void OpenPanel(const std::string& panelName) override;
    void LoadPackage(const std::string& package) override;
    void InitPackages() override;
    bool IsStrongDevice() override;
    void UploadLastLog() override;
    void OnReConnectInBattle() override;
};
