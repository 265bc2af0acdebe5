/*
 * Shows or hides the screen and, when showing it, announces its resource name through
 * SkeinManager's Opening.
 */
#include "client/session/player/LobbyScreen.h"

#include "client/ui/panels/SkeinManager.h"

void LobbyScreen::Show(bool isShow)
{
    Panel->SetVisible(isShow);
    if (isShow) SkeinManager::Opening().Raise(Panel->GetResourceName());
}
