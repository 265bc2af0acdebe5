#include "client/session/login/LoginStep.h"

#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Waiting.h"

static Waiting wait;
static int32_t current = 0;

int32_t LoginStep::Begin(const std::string& key)
{
    wait = Waiting(UIWaitingEndType::Login, key);
    return ++current;
}

void LoginStep::End(int32_t step, const std::string& key, bool isAnswered)
{
    // One that ends late belongs to a login that was given up.
    if (step != current) return;
    End();
    if (!isAnswered) UIManager::Instance()->ShowConnectionError(key);
}

void LoginStep::End()
{
    current++;
    wait = {};
}
