/*
 * Remembers on the device which battle the player is in and where its server is, so that a
 * restarted client can go back. Keys start with the account, which must be known before anything
 * is read or written.
 */
#include "client/session/battlefield/GameDataManager.h"

#include "client/core/ChannelManager.h"
#include "client/core/Session.h"
#include "client/names.h"
#include "engine/device/Preferences.h"

// Counts of 0 and 1 still allow a try; at 2 IsInBattle turns false.
static constexpr int MostTries = 2;

// The Huawei build keeps one set for all accounts.
static std::string Prefix()
{
    const std::string account = Session::CurrentAccount();
    // An empty account stays empty on Huawei too, and IsInBattle relies on that to say no.
    return ChannelManager::GetIsHuaiwei() && !account.empty() ? "hw" : account;
}

static std::string BattleKey(const char* name)
{
    return Prefix() + "_" + name;
}

bool GameDataManager::IsInBattle()
{
    return !Prefix().empty() && Preferences::GetInt(BattleKey("IsInBattle")) == 1 && BattleInstanceId() > 0 &&
           Preferences::GetInt(BattleKey("TryEnterTime")) < MostTries;
}

void GameDataManager::SetIsInBattle(bool inBattle)
{
    Preferences::SetInt(BattleKey("IsInBattle"), inBattle);
    // Gives the next battle its full number of tries. Entering leaves the count as it is.
    if (!inBattle) SetTryEnterTime(0);
}

void GameDataManager::SetTryEnterTime(int32_t count)
{
    Preferences::SetInt(BattleKey("TryEnterTime"), count);
}

void GameDataManager::CountTry()
{
    // Stops counting once the tries are used up, because IsInBattle is false by then.
    if (IsInBattle())
        Preferences::SetInt(BattleKey("TryEnterTime"), Preferences::GetInt(BattleKey("TryEnterTime")) + 1);
}

int32_t GameDataManager::BattleInstanceId()
{
    return static_cast<int32_t>(Preferences::GetInt(BattleKey("BattleInstanceId")));
}

void GameDataManager::SetBattleInstanceId(int32_t id)
{
    Preferences::SetInt(BattleKey("BattleInstanceId"), id);
}

std::string GameDataManager::LoopServerIp()
{
    return Preferences::GetText(BattleKey("LoopServerIp"));
}

int32_t GameDataManager::LoopServerPort()
{
    return static_cast<int32_t>(Preferences::GetInt(BattleKey("LoopServerPort")));
}

void GameDataManager::SetLoopServer(const std::string& ip, int32_t port)
{
    Preferences::SetText(BattleKey("LoopServerIp"), ip);
    Preferences::SetInt(BattleKey("LoopServerPort"), port);
}
