/*
 * Handles a press of the back key by one of three ways, tried in order: an open popup, the
 * channel's own exit, then a question whether to quit. A popup that must stay, in a teach battle
 * or with its background shown, uses the press up, so the player can't quit past it.
 */
#include "client/session/scenes/GameQuiteManager.h"

#include "client/core/ChannelManager.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/session/login/AccountManager.h"
#include "client/ui/panels/UIManager.h"
#include "engine/device/Device.h"

void GameQuiteManager::OnCreate()
{
    Device::BackKey().Add(this, &GameQuiteManager::OnBackKey);
}

void GameQuiteManager::OnBackKey()
{
    const auto screen = UIManager::Instance();
    if (screen->Popuping()) {
        if (!Session::IsTeachBattle && !screen->IsShowBg()) screen->RemovePopupPanel();
    } else if (ChannelManager::GetIsLunsha()) {
        AccountManager::Instance()->ExitGame();
    } else if (!_question) {
        // Kept so that further presses don't stack a second question on it. Index 0 is the OK
        // button; any other answer leaves the game running.
        _question = screen->OpenMessageBox(Localization::Get("NOTE"), Localization::Get("QuitGame"),
                                           Localization::Get("OK"), Localization::Get("CANCEL"), [](int32_t index) {
                                               if (index == 0) Device::Quit();
                                           });
    }
}
