/*
 * Decides what a battlefield shows or allows, from three sources. Client settings list battlefield
 * ids, table rows hold a switch for each battlefield, and the device's preferences remember which
 * entries have been made. A battlefield that is not listed or has no row has the switch off. The
 * entry functions share their keys, so a change in one shows in the others.
 */
#include "client/session/battlefield/BattlefieldSwitches.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/battlefield/GameDataManager.h"
#include "config/tables/battlefield.h"
#include "config/tables/entry.h"
#include "config/tables/settings.h"
#include "config/tables/weapon.h"
#include "engine/ProfileScope.h"
#include "engine/device/Preferences.h"
#include "protocol/messages/common/map.h"

#include <fmt/format.h>

#include <algorithm>

static std::string Setting(const char* name)
{
    return Config<TClientConfig>().Text(name, "");
}

// The setting names battlefields.
static bool NamesBattle(const char* setting)
{
    // The ids are separated by bars: "101|205" names battlefields 101 and 205.
    return std::ranges::count(config::ReadInts(Setting(setting), '|'), CurrentBattle::Id()) > 0;
}

static const InitGConfig* SettingsOf(int32_t battleId)
{
    return Config<TInitGConfig>().Get(battleId);
}

// The member pointer chooses the column, and only the value 1 means on. The default id is worked
// out at each call, so it follows the player from battle to battle.
static bool IsOn(int32_t InitGConfig::*setting, int32_t battleId = CurrentBattle::Id())
{
    const InitGConfig* settings = SettingsOf(battleId);
    return settings && settings->*setting == 1;
}

bool GameUtils::CanShowPlotRecord()
{
    // Compares text, not numbers, so an entry must be written just as the id prints: "007" doesn't
    // match 7.
    return std::ranges::count(config::Split(Setting("eBattlePlotStart"), '|'), std::to_string(CurrentBattle::Id())) > 0;
}

bool GameUtils::IsHideSurrender()
{
    return NamesBattle("eWinShowChange");
}

bool GameUtils::IsHideCommandInBattle(HideInBattle hide)
{
    const ProfileScope scope("GameUtils.IsHideCommandInBattle");
    // Any value other than GangCity reads the diplomacy setting.
    return NamesBattle(hide == HideInBattle::GangCity ? "eCanNotCreateGangCity" : "eDelete_GangDiplomacy");
}

bool GameUtils::isOpenBattleFacility(int32_t battleId)
{
    return IsOn(&InitGConfig::enableFacilityes, battleId);
}

bool GameUtils::IsShowMissionReminder(int32_t battleId)
{
    // The limit itself is excluded: with 10, level 9 gets the reminder and level 10 doesn't.
    // Without a readable limit or role data there is none.
    const auto limit = config::ReadInt(Setting("eMissionReminderRoleLvLimit"));
    return limit && IsOn(&InitGConfig::battlefieldMissionReminder, battleId) && Session::RoleData &&
           Session::RoleData->level < *limit;
}

bool GameUtils::IsShowLevelUpInBattle()
{
    return IsOn(&InitGConfig::battlefieldLvUpReminder);
}

bool GameUtils::IsShowConnectSnapshot()
{
    return IsOn(&InitGConfig::neighborAttack);
}

bool GameUtils::IsShowProduceGoods()
{
    return IsOn(&InitGConfig::produceGoodsShow);
}

int32_t GameUtils::GetProduceGoodsId()
{
    const InitGConfig* settings = SettingsOf(CurrentBattle::Id());
    return settings ? settings->produceGoods : -1;
}

int32_t GameUtils::GetGangTotalLeaderPoint()
{
    const InitGConfig* settings = SettingsOf(CurrentBattle::Id());
    return settings ? settings->gangTotalLeaderPoint : 0;
}

bool GameUtils::IsShowPath(int32_t weaponId, int64_t playerId)
{
    // Players' units leave here, whatever their weapon's row says.
    if (!MapObjId::isNpc(playerId) && !MapObjId::isFaction(playerId)) return false;
    const CombatWeaponInfo* weapon = Config<TCombatWeaponInfo>().Get(weaponId);
    return weapon && weapon->showpath == 1;
}

// --- What the device remembers of entries

static std::string EntryKey(int32_t battleId)
{
    // Battlefield and role are both in the key, so roles on one device don't share their first
    // entries. 1 means entered, 0 not yet.
    return fmt::format("EnterBattle_IsFirst_{}_{}", battleId, Session::RoleId());
}

// True once, until the key is set back to 0.
static bool IsFirst(const std::string& key)
{
    // Asking also marks the entry, so a second call for the same entry gives false. Call it once
    // and keep the answer.
    if (Preferences::GetInt(key) != 0) return false;
    Preferences::SetInt(key, 1);
    return true;
}

bool GameUtils::IsShowPlayIntro()
{
    const auto& introductions = Config<TPlayintro>()._data;
    return std::ranges::count(introductions, CurrentBattle::Id(), &Playintro::battleId) > 0;
}

bool GameUtils::IsFirstEnterBattle()
{
    // Only looks and leaves the key alone, unlike the overload with an id;
    // RefreshFirstEnterBattleState(false) marks the entry.
    return IsShowPlayIntro() && Preferences::GetInt(EntryKey(CurrentBattle::Id())) == 0;
}

void GameUtils::RefreshFirstEnterBattleState(bool isEnd)
{
    // Stores the reverse of isEnd: 1 on entering, and 0 at the end, which makes the next entry a
    // first one again.
    Preferences::SetInt(EntryKey(CurrentBattle::Id()), !isEnd);
}

bool GameUtils::IsFirstEnterBattle(int32_t battleId, bool isEnd)
{
    // Only an entry can give true; the end clears the key and gives false.
    if (!isEnd) return IsFirst(EntryKey(battleId));
    Preferences::SetInt(EntryKey(battleId), 0);
    return false;
}

bool GameUtils::IsFirstEnterInstanceBattle()
{
    // Uses the stored instance id, which must be that of the new battle before this is called.
    // Nothing here resets this key.
    return IsFirst(
        fmt::format("EnterBattle_IsFirst_Instance_{}_{}", GameDataManager::BattleInstanceId(), Session::RoleId()));
}
