#include "client/session/login/LoginStep.h"

#include "client/ui/panels/UIManager.h"
#include "client/ui/panels/Waiting.h"

static Waiting wait;
static int32_t current = 0;

Questions::Answered LoginStep::Begin(const std::string& key)
{
    wait = Waiting(UIWaitingEndType::Login, key);
    return [step = ++current, key](const qvio::Body& answer) {
        // One that comes late belongs to a login that was given up.
        if (step != current) return;
        End();
        if (!answer) UIManager::Instance()->ShowConnectionError(key);
    };
}

void LoginStep::End()
{
    current++;
    wait = {};
}
