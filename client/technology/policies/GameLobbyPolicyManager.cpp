/*
 * Decides whether there are new policies by comparing the role's level with a level kept for each
 * role in the device's preferences. Looking at the policies raises the kept level to the role's,
 * and a reset puts it back to the first. Both go through SetSeen, which also refreshes the lobby
 * screen if there is one.
 */
#include "client/technology/policies/GameLobbyPolicyManager.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/session/player/LobbyScreen.h"
#include "config/tables/policy.h"
#include "engine/device/Preferences.h"

#include <algorithm>

static constexpr int64_t FirstLevel = 1;

// The level up to which the player has seen them.
static std::string SeenLevel()
{
    return "FEN5II_VAR_LAST_LEVEL_" + std::to_string(Session::RoleId());
}

bool GameLobbyPolicyManager::HasNewPolicy()
{
    if (!Session::RoleData) return false;
    // Seen 3 and level 5 make policies of levels 4 and 5 new; those of level 1 never are.
    const int64_t seen = std::max(Preferences::GetInt(SeenLevel()), FirstLevel), level = Session::RoleData->level;
    return std::ranges::any_of(Config<TPolicy>()._data,
                               [=](const Policy& policy) { return seen < policy.level && policy.level <= level; });
}

// The lobby's button for them shows whether there are new ones.
static void SetSeen(int64_t level)
{
    Preferences::SetInt(SeenLevel(), level);
    if (const auto lobby = LobbyScreen::Current()) lobby->UpdateRoleInfo();
}

void GameLobbyPolicyManager::OnClickPolicyBtn()
{
    SetSeen(Session::RoleData->level);
}

void GameLobbyPolicyManager::OnReset()
{
    // Policies from level 2 up to the role's level count as new again.
    SetSeen(FirstLevel);
}
