#include "client/core/Shell.h"

namespace {

class NoShell : public Shell {
public:
    void EndWaiting() override {}
    void FailWaiting() override {}
    void ShowConnectionError(const std::string&) override {}
    bool IsLoadingBkgShown() override { return false; }
    void ShowWarning(const std::string&) override {}
};

NoShell none;
Shell* current = &none;

}

Shell& Shell::Current()
{
    return *current;
}

void Shell::Set(Shell* shell)
{
    current = shell ? shell : &none;
}
