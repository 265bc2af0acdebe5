#pragma once

#include "client/names.h"
#include "config/MissionTargetType.h"
#include "protocol/messages/ls/mission.h"

#include <string>

// One of up to three things that a mission asks for, and how far the player is.
struct ExtMissionTarget {
    MissionTargetType Type = MissionTargetType::None;
    int32_t _param1 = 0, _param2 = 0;
    int32_t Progress = 0; // minutes where something is to be protected
    int32_t mission = 0, index = 0;

    explicit operator bool() const { return Type > MissionTargetType::None; }
    bool IsReached() const { return Progress >= GetTargetNum(Type, _param1, _param2); }
    // "Destroy tanks", and with how far it has come: "Destroy tanks 3/5".
    std::string GetDescription() const;
    std::string GetTargetText() const;
    // Where it is to be done; none when the server names no place.
    const ParamBean* GetPlace() const;

    // How much is needed. Servers may tell a count of their own.
    static int32_t GetTargetNum(MissionTargetType type, int32_t param1, int32_t param2, int32_t newCount = 0);

    // The places of all targets by mission, as the last battle told them.
    static inline Map<int32_t, Shared<ParamListBean>> _paramMap;
};
