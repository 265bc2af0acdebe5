/*
 * Shows a localized error message in place of the missing window.
 */
#include "client/ui/panels/NotOpenYet.h"

#include "client/core/texts/Localization.h"
#include "client/ui/panels/UIManager.h"

void ShowNotOpenYet()
{
    UIManager::Instance()->ShowErrorMessage(Localization::Get("LOBBY_NOT_OPEN_YET"));
}
