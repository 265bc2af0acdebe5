/*
 * Shows one fixed, localised text as an error message.
 */
#include "client/ui/NotOpenYet.h"

#include "client/core/Localization.h"
#include "client/ui/UIManager.h"

void ShowNotOpenYet()
{
    UIManager::Instance()->ShowErrorMessage(Localization::Get("LOBBY_NOT_OPEN_YET"));
}
