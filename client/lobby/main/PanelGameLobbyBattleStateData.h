#pragma once

#include "client/names.h"
#include "protocol/messages/lobby/battle.h"

#include <algorithm>
#include <string>

// What one button of the strip of the role's battles shows.
struct PanelGameLobbyBattleStateData {
    // None: the button is free.
    Shared<LobbyBattlecopyBean> battle;
    std::string battleName;
    // Its fight begins at a fixed time, danStartFightTime.
    bool isRankBattle = false;

    // Seconds, of one clock: serverCurTime goes on while the others stand. 0 before the first answer of the lobby.
    int64_t serverCurTime = 0;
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
        const bool fight = startFightTime > serverCurTime, round = startNextRoundTime > serverCurTime;
        if (fight && round) return std::min(startFightTime, startNextRoundTime);
        return fight ? startFightTime : round ? startNextRoundTime : 0;
    }
};
