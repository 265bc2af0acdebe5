#pragma once

#include "protocol/messages/ls/battlefield.h"

// What the battle server says to a player who gives the battle up. Once it has let the player go, the way leads to the
// lobby.
void ShowQuitAnswer(const qv::QuitBattlefieldRes::Data& answer);
// For reports.
int32_t SecondsSinceBattleStart();
