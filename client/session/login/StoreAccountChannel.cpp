/*
 * Refuses a login with a message that names the service, then answers failure with an empty code,
 * so that callers need not show another.
 */
#include "client/session/login/StoreAccountChannel.h"

#include "client/core/texts/Localization.h"
#include "client/ui/panels/UIManager.h"
#include "toolkit/design/Format.h"

COMPONENT(GooglePlayAccountChannel);
COMPONENT(FacebookAccountChannel);
COMPONENT(AppleAccountChannel);
COMPONENT(CorvaneAccountChannel);

void StoreAccountChannel::Login(LoggedIn done)
{
    UIManager::Instance()->ShowErrorMessage(ui::Format(Localization::Get("ACCOUNT_NOT_HERE"), {_service}));
    done(false, {}, {});
}
