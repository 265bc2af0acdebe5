/*
 * Shows a season's countdown and its tip. When the countdown ends, AskAnew requests the battle
 * list again, so that the button can move on to the next stage.
 */
#include "client/lobby/strip/SeasonBattleItem.h"

#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/session/player/LobbyScreen.h"
#include "client/ui/Countdown.h"

static void AskAnew()
{
    if (const auto lobby = LobbyScreen::Current()) lobby->RequestDoingBattleCopy();
}

void SeasonBattleItem::ShowSeason(int64_t next, const char* text, const char* tip)
{
    Countdown::Stop(State);
    State->SetText("");
    // A moment of 0 or in the past leaves State blank.
    if (next > ServerClock::Now()) Countdown::Show(State, next, AskAnew, Countdown::In(text));
    SetPage("DescBtn_IsShow", tip != nullptr);
    if (tip) Tip->SetTooltip(Localization::Get(tip));
}
