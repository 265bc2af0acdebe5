// Marks of the lobby's gift store, kept on the device for each role.
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "engine/device/Preferences.h"

#include <fmt/format.h>

static std::string StoreKey()
{
    return fmt::format("{}_GiftStore", Session::RoleId());
}

static std::string GiftKey(int64_t gift)
{
    return fmt::format("{}_{}", StoreKey(), gift);
}

bool ConfigSets::GetLobbyGiftReaded(int64_t gift)
{
    return Preferences::GetInt(GiftKey(gift)) == 1;
}

void ConfigSets::SetLobbyGiftReaded(int64_t gift)
{
    Preferences::SetInt(GiftKey(gift), 1);
}

void ConfigSets::ResetLobbyGiftUnReaded(int64_t gift)
{
    Preferences::SetInt(GiftKey(gift), 0);
}

// Who never opened the store has missed nothing yet.
bool ConfigSets::GetAllLobbyGiftReaded()
{
    return Preferences::GetInt(StoreKey(), 1) == 1;
}

void ConfigSets::SetAllLobbyGiftReaded()
{
    Preferences::SetInt(StoreKey(), 1);
}

void ConfigSets::SetAllLobbyGiftUnRead()
{
    Preferences::SetInt(StoreKey(), 0);
}
