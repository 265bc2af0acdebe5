#pragma once

#include <cstdint>

// Where the lobby offers a battlefield; the numbers of the tables' "lable".
enum class BattleTab : int32_t { Personal = 1, Events, Ladder, Alliance, Assembly };

// What kind a battlefield is of, by its row. No kind has a battlefield that the tables don't know.
class BattleKinds {
public:
    static BattleTab TabOf(int32_t battleId);
    static bool isScoreBatttle(int32_t battleId);
    static bool isAutoNoneBatttle(int32_t battleId);
    static bool isRandomSingleBattle(int32_t battleId);
    static bool IsNewbieBattlefield(int32_t battleId);
    static bool IsPlotBattlefield(int32_t battleId);
    // The one that the player is in.
    static bool IsInPersonalBattle();
    static bool IsInGangBattle();
};
