#pragma once

#include <functional>
#include <string>

class ILoadingProgressBar;

// What the rooms below the UI ask of it. client/ui fills it in.
class Shell {
public:
    virtual ~Shell() = default;

    // `code` is a text key.
    virtual void ShowConnectionError(const std::string& code) = 0;
    virtual ILoadingProgressBar& ProgressBar() = 0;

    // A box with one button that closes it.
    virtual void ShowWarning(const std::string& text) = 0;
    // The same with a title, which may be empty, and a button of its own. All are texts as they are shown.
    virtual void ShowMessageBox(const std::string& title, const std::string& text, const std::string& button,
                                std::function<void()> pressed) = 0;

    // By its name, for scripts.
    virtual void OpenPanel(const std::string& panelName) = 0;

    // A UI package whose bundle has just been loaded.
    virtual void LoadPackage(const std::string& package) = 0;
    // All bundles have been loaded.
    virtual void InitPackages() = 0;
    // By the list of weak devices that comes with the bundles.
    virtual bool IsStrongDevice() = 0;
    // Sends the client's log to the makers, because of a download that failed.
    virtual void UploadLastLog() = 0;

    // Before there is a UI, and after it, a NoShell.
    static Shell& Current();
    static void Set(Shell* shell);
};
