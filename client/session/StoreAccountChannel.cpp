/*
 * Gives four store channels one shared Login, which shows a message naming the service and then
 * reports failure, so the caller still gets its answer.
 */
#include "client/session/StoreAccountChannel.h"

#include "client/core/Localization.h"
#include "client/ui/UIManager.h"
#include "toolkit/Format.h"

COMPONENT(GooglePlayAccountChannel);
COMPONENT(FacebookAccountChannel);
COMPONENT(AppleAccountChannel);
COMPONENT(CorvaneAccountChannel);

void StoreAccountChannel::Login(LoggedIn done)
{
    UIManager::Instance()->ShowErrorMessage(ui::Format(Localization::Get("ACCOUNT_NOT_HERE"), {service}));
    done(false, {}, {});
}
