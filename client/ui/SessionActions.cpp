/*
 * Hands out the session's actions, with NoActions as the default type, so callers need no check of
 * their own.
 */
#include "client/ui/SessionActions.h"

#include "client/core/Provided.h"

namespace {

class NoActions : public SessionActions {
public:
    void Reload() override {}
    void Reload(const std::string&, const std::string&, const std::string&) override {}
    // The co_return makes this a coroutine that ends without doing anything.
    engine::Routine ReLogin() override { co_return; }
    void ReturnLobby() override {}
    bool HasContactUs() override { return false; }
    void ShowContactUs() override {}
};

}

SessionActions& SessionActions::Current()
{
    return Provided<SessionActions, NoActions>::Get();
}

void SessionActions::Set(SessionActions* actions)
{
    Provided<SessionActions, NoActions>::Set(actions);
}
