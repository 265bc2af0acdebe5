#pragma once

#include "client/battle/troops/TroopCards.h"

// Shows what comes back for troops that are disbanded, and asks whether to do it. Loaded carriers stay; the rest is
// given to `disband`.
void AskToDisband(const StockInfoRep::Data& place, const TroopCards::Troops& troops,
                  std::function<void(std::vector<MapObjId>)> disband);
