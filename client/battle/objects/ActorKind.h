#pragma once

#include "client/names.h"
#include "protocol/messages/common/map.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// What ids and table rows tell of a map object. Some army types count as two kinds: 300, 400, 500 and 600.
class ActorKind {
public:
    // By army type.
    static bool IsTroopTp(int32_t type) { return type >= 1 && type <= 300; }
    static bool IsArmyTp(int32_t type) { return type >= 1 && type <= 100; }
    static bool IsAirTp(int32_t type) { return type >= 101 && type <= 200; }
    static bool IsNavyTp(int32_t type) { return type >= 201 && type <= 300; }
    static bool IsBuildingTp(int32_t type) { return type >= 300 && type <= 600; }
    static bool IsCenterBuildingTp(int32_t type) { return type >= 300 && type <= 400; }
    static bool IsSubBuildingTp(int32_t type) { return type >= 400 && type <= 500; }
    static bool IsFacilitiyBuildingTp(int32_t type) { return type >= 500 && type <= 600; }
    static bool IsCity(int32_t type) { return type == 301; }
    static bool IsMiracleTp(int32_t type) { return type == 308; }

    // By the owner of an object's id.
    static bool IsPlayerId(int64_t owner) { return (owner >> 60 & 15) == 0; }
    static bool IsPlayerGangId(int64_t owner) { return (owner >> 61 & 7) == 1; }
    static bool IsCampId(int64_t owner) { return (owner >> 60 & 15) == 7; }
    static bool IsMyId(int64_t owner);
    static bool IsMyGangId(int64_t owner);
    static bool IsMyGangMemberId(int64_t owner, int64_t gangId);
    static bool IsMyCampId(int64_t owner);

    // Bit n of a state value.
    static bool MatchState(int32_t value, int32_t n) { return value >> (n & 31) & 1; }
    // What ends at once the process that a building is in, by its state value: one of QuickFunction's, or 0.
    static int32_t QuickFunctionOf(int32_t value);
    // Whether a weapon hurts an army type.
    static bool CanDamageTp(int32_t attackerWeapon, int32_t targetArmyType);

    // "OWNER.INSTANCE"
    static std::string MapObjIdToString(const MapObjId& id);
    static std::optional<MapObjId> TryParseMapObjId(std::string_view text);
    // What players call a weapon type.
    static std::string GetArmyTypeString(int32_t weaponType);
};
