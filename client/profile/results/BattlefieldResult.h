#pragma once

#include "protocol/messages/lobby/battle_history.h"
#include "protocol/messages/ls/battlefield.h"

#include "client/names.h"

// How a battle has ended for the player, as the lobby remembers it.
using BattlefieldResult = LobbyBattlefieldHistoryDetailRes::Data;

// The battle's own server tells nearly the same; the rest is taken from the player's state in the battle.
Shared<BattlefieldResult> ReadResult(const NotifyBattlefieldClose::Data& notice);
