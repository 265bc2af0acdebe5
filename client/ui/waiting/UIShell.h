#pragma once

#include "client/core/Shell.h"
#include "client/names.h"
#include "engine/object/Component.h"

// Gives the network and the loading what they ask of the UI, and tells the player what the servers refuse or leave
// unanswered.
class UIShell : public Component, public Shell {
public:
    static Ref<UIShell> Instance();

    void ShowConnectionError(const std::string& code) override;
    void ShowWarning(const std::string& text) override;

    ILoadingProgressBar& ProgressBar() override;
    void ShowMessageBox(const std::string& title, const std::string& text, const std::string& button,
                        std::function<void()> pressed) override;
    void OpenPanel(const std::string& panelName) override;
    void LoadPackage(const std::string& package) override;
    void InitPackages() override;
    bool IsStrongDevice() override;
    void UploadLastLog() override;

protected:
    void OnCreate() override;
    void OnDestroy() override;
};
