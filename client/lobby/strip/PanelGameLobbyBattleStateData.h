#pragma once

#include "client/core/time/ServerClock.h"
#include "client/names.h"
#include "protocol/messages/lobby/battle.h"

#include <algorithm>
#include <string>

// What one button of the strip of the role's battles shows. Times are moments of the servers' clock, as
// ServerClock::Now; 0 for none.
struct PanelGameLobbyBattleStateData {
    // None: the button is free.
    Shared<LobbyBattlecopyBean> battle;
    std::string battleName;
    int64_t queuedSince = 0;
    int64_t expected = 0; // when the lobby thinks that it begins
    // Of a ranked battle, when the fight begins for all.
    int64_t danStartFightTime = 0;

    int64_t startFightTime = 0;
    int64_t startNextRoundTime = 0;
    // Of the alliance league: 0 it is played, 1 there is none, 2 the next one begins at startFightTime. Of the ladder:
    // -1 it is open, 0 there is none, 1 the next one begins then.
    int32_t seasonState = 0;
    int32_t curRound = 0;
    bool hasReward = false;
    std::string tiantiName;

    int32_t State() const { return battle ? battle->state : 0; }
    // Of the alliance league, the fight or the round that comes next. 0 when nothing is ahead.
    int64_t NextTime() const
    {
        const int64_t now = ServerClock::Now();
        const bool fight = startFightTime > now, round = startNextRoundTime > now;
        if (fight && round) return std::min(startFightTime, startNextRoundTime);
        return fight ? startFightTime : round ? startNextRoundTime : 0;
    }
};
