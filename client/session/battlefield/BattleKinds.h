#pragma once

#include <cstdint>

// What kind a battlefield is of, by its row. No kind has a battlefield that the tables don't know.
class BattleKinds {
public:
    static bool isScoreBatttle(int32_t battleId);
    static bool isAutoNoneBatttle(int32_t battleId);
    static bool isRandomSingleBattle(int32_t battleId);
    static bool IsNewbieBattlefield(int32_t battleId);
    static bool IsPlotBattlefield(int32_t battleId);
    // The one that the player is in.
    static bool IsInPersonalBattle();
    static bool IsInGangBattle();
};
