#pragma once

#include <string>

// What the rooms below the UI ask of it. client/ui fills it in; without a UI nothing is shown.
class Shell {
public:
    virtual ~Shell() = default;

    virtual void EndWaiting() = 0;
    // What the player waits for will not come.
    virtual void FailWaiting() = 0;
    // `code` is a text key.
    virtual void ShowConnectionError(const std::string& code) = 0;
    // The start-up picture still covers the screen.
    virtual bool IsLoadingBkgShown() = 0;
    // A box with one button that closes it.
    virtual void ShowWarning(const std::string& text) = 0;

    static Shell& Current();
    // None takes it away again.
    static void Set(Shell* shell);
};
