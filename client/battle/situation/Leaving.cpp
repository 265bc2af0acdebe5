/*
 * Turns the server's answer to a surrender into what the player sees: a wait, an error, or a
 * farewell that leads to the lobby. The length of the battle is reported on success.
 */
#include "client/battle/situation/Leaving.h"

#include "client/core/network/SocketWorker.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/session/reports/Monitor.h"
#include "client/session/scenes/Game.h"
#include "client/session/scenes/GameManager.h"
#include "client/ui/Utility.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "engine/Clock.h"
#include "toolkit/design/Format.h"

void ShowQuitAnswer(const QuitBattlefieldRes::Data& answer)
{
    // A remaining wait is told first, whatever the return code says.
    if (answer.needTime >= 1)
        return Tell("GANG_TIPS", ui::Format(Localization::Get("QUIT_BATTLE_WAIT"),
                                            {Utility::SecondsToTimeLeftString(answer.needTime)}));
    if (answer.retCode != 0) return ErrCodeManager::ShowServerError(answer.retCode);
    SocketWorker::Instance()->LeaveBattle();
    Monitor::Surrendered(SecondsSinceBattleStart());
    Tell("GANG_TIPS", Localization::Get("QUIT_BATTLE_SUCCESS"), "MESSAGEBOX_YES", &Game::ReturnLobby);
}

int32_t SecondsSinceBattleStart()
{
    // Both times are in milliseconds; 90500 between them gives 90, as the rest is cut off.
    return static_cast<int32_t>((ServerClock::Now() - GameManager::Instance()->RankData().startTime) / 1000);
}
