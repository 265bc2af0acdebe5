/*
 * Tells which battle the session is in and how long it has run, counted from the first player's
 * city.
 */
#include "client/session/battlefield/CurrentBattle.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "config/tables/battlefield.h"

// Outlives the battle; FirstPlayerCreateCityTime hides it while there is no Session::Battle.
static int64_t firstPlayerCreateCityTime = 0;

int32_t CurrentBattle::Id()
{
    return Session::EnterBattleData ? Session::EnterBattleData->battleId : 0;
}

const Battlefield* CurrentBattle::Row()
{
    return Config<TBattlefield>().Get(Id());
}

int64_t CurrentBattle::FirstPlayerCreateCityTime()
{
    return Session::Battle ? firstPlayerCreateCityTime : 0;
}

void CurrentBattle::SetFirstPlayerCreateCityTime(int64_t time)
{
    firstPlayerCreateCityTime = time;
}

int64_t CurrentBattle::getBattleTime()
{
    const int64_t begin = FirstPlayerCreateCityTime();
    // Whole seconds, rounded down: 90500 ms give 90.
    return begin < 1 ? 0 : (ServerClock::Now() - begin) / 1000;
}

int32_t CurrentBattle::getBattleDay()
{
    const int64_t begin = FirstPlayerCreateCityTime();
    if (begin < 1) return 0;
    // Counts calendar days, not spans of 24 hours: begun at 23:50, the battle is in day 2 at
    // 00:10.
    return static_cast<int32_t>(UtilityTools::toDay(ServerClock::Now()) - UtilityTools::toDay(begin)) + 1;
}
