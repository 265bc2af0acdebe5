#pragma once

#include <cstdint>
#include <string>

// What brings an account back into its battle after the client was stopped there. Kept on the device.
class GameDataManager {
public:
    // False after two logins that did not lead back into the battle.
    static bool IsInBattle();
    static void SetIsInBattle(bool inBattle);
    static void SetTryEnterTime(int32_t count);
    // A login has found the role in its battle.
    static void CountTry();
    static int32_t BattleInstanceId();
    static void SetBattleInstanceId(int32_t id);

    // The lobby's server for the regular poll.
    static std::string LoopServerIp();
    static int32_t LoopServerPort();
    static void SetLoopServer(const std::string& ip, int32_t port);
};
