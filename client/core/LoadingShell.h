#pragma once

#include <functional>
#include <string>

// The bar of the loading screen.
class ILoadingProgressBar {
public:
    virtual ~ILoadingProgressBar() = default;

    // From zero.
    virtual void ShowProgress() = 0;
    virtual void SetPercentLimit(float percent) = 0; // 0 to 1
    // Changing tips, while something takes long.
    virtual void Begin(int32_t nSteps) = 0;
    virtual void Label(const std::string& message) = 0;
    virtual void ShowLogo() = 0;
    virtual void HideProgress() = 0;
};

// What loading asks of the UI. client/ui fills it in; without a UI nothing is shown, and no box is ever answered.
class LoadingShell {
public:
    virtual ~LoadingShell() = default;

    virtual ILoadingProgressBar& ProgressBar() = 0;
    // With one button. All are texts as they are shown; the title may be empty.
    virtual void ShowMessageBox(const std::string& title, const std::string& text, const std::string& button,
                                std::function<void()> pressed) = 0;
    // A UI package whose bundle has just been loaded.
    virtual void LoadPackage(const std::string& package) = 0;
    // All bundles have been loaded.
    virtual void InitPackages() = 0;
    // By the list of weak devices that comes with the bundles.
    virtual bool IsStrongDevice() = 0;
    // Sends the client's log to the makers.
    virtual void UploadLastLog(const std::string& type) = 0;
    // After a long pause in a battle.
    virtual void OnReConnectInBattle() = 0;

    static LoadingShell& Current();
    // None takes it away again.
    static void Set(LoadingShell* shell);
};
