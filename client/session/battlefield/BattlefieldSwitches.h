#pragma once

#include <cstdint>

// What differs between battlefields. Without an id it is the one that the player is in.
namespace GameUtils {

bool CanShowPlotRecord();
// Who surrenders there has left after a victory, and is shown so.
bool IsHideSurrender();

enum class HideInBattle : int32_t { GangCity = 1, GangDiplomacy = 2 };
bool IsHideCommandInBattle(HideInBattle hide);

bool isOpenBattleFacility(int32_t battleId);
// The group of all facilities among the army types.
constexpr int32_t BattleFacilityGroupID = 500;

bool IsShowMissionReminder(int32_t battleId);
bool IsShowLevelUpInBattle();
bool IsShowConnectSnapshot();
bool IsShowProduceGoods();
int32_t GetProduceGoodsId(); // -1: none
int32_t GetGangTotalLeaderPoint();
// Of an NPC's unit. Players' units have ways of their own to show it.
bool IsShowPath(int32_t weaponId, int64_t playerId);

// The introduction of a battlefield shows once before each battle there.
bool IsShowPlayIntro();
bool IsFirstEnterBattle();
void RefreshFirstEnterBattleState(bool isEnd);
// For any battlefield. True at the first entry, which it remembers; with `isEnd` it forgets the entry.
bool IsFirstEnterBattle(int32_t battleId, bool isEnd);
// True once for each battle and role.
bool IsFirstEnterInstanceBattle();

}
