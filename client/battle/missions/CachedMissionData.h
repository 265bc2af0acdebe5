#pragma once

#include "client/names.h"

#include <map>
#include <set>
#include <string>

// The missions that the player has seen, kept on the device for the role that played last.
class CachedMissionData {
public:
    // Of the current role.
    static CachedMissionData& Instance();

    // Nothing is new in a battle of which nothing is known yet: see KnowsBattle.
    bool CheckIsNewInBattle(int32_t mission) const;
    bool KnowsBattle() const;
    void SetBattleMissionOld(int32_t mission);
    void SaveConfig() const;

private:
    explicit CachedMissionData(int64_t role);
    void LoadFromStream(const std::string& bytes);

    int64_t _role;
    std::set<int32_t> _lobbyData;
    std::map<int32_t, std::set<int32_t>> _battleData; // by battle instance
};
