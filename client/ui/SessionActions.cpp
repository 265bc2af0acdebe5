#include "client/ui/SessionActions.h"

namespace {

class NoActions : public SessionActions {
public:
    void Reload() override {}
    void Reload(const std::string&, const std::string&, const std::string&) override {}
    engine::Routine ReLogin() override { co_return; }
    void ReturnLobby() override {}
    bool HasContactUs() override { return false; }
    void ShowContactUs() override {}
};

NoActions none;
SessionActions* current = &none;

}

SessionActions& SessionActions::Current()
{
    return *current;
}

void SessionActions::Set(SessionActions* actions)
{
    current = actions ? actions : &none;
}
