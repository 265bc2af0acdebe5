#include "client/battle/situation/Leaving.h"

#include "client/core/Localization.h"
#include "client/core/Utility.h"
#include "client/session/Game.h"
#include "client/session/GameLobbyManager.h"
#include "client/session/GameManager.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/ErrCodeManager.h"
#include "client/ui/UIManager.h"
#include "engine/Clock.h"
#include "toolkit/Format.h"

static void ShowBox(const std::string& text, UIManager::MessageBoxDelegate closed = {})
{
    UIManager::Instance()->ShowMessageBox(Localization::Get("GANG_TIPS"), text, Localization::Get("MESSAGEBOX_YES"), {},
                                          std::move(closed));
}

void ShowQuitAnswer(const QuitBattlefieldRes::Data& answer)
{
    if (answer.needTime >= 1)
        return ShowBox(
            ui::Format(Localization::Get("QUIT_BATTLE_WAIT"), {Utility::SecondsToTimeLeftString(answer.needTime)}));
    if (answer.retCode != 0) return ErrCodeManager::ShowServerError(answer.retCode);
    Monitor::Surrendered(SecondsSinceBattleStart());
    ShowBox(Localization::Get("QUIT_BATTLE_SUCCESS"), [](int32_t) { Game::ReturnLobby(); });
}

int32_t SecondsSinceBattleStart()
{
    return static_cast<int32_t>((GameLobbyManager::ServerTime() - GameManager::Instance()->RankData().startTime) /
                                1000);
}
