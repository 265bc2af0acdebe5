#pragma once

#include "client/battle/map/Common.h"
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
    static bool IsTroopTp(int32_t type) { return type >= Common::ACTOR_TROOP_START && type <= Common::ACTOR_TROOP_END; }
    static bool IsArmyTp(int32_t type)
    {
        return type >= Common::ACTOR_TROOP_ARMY_START && type <= Common::ACTOR_TROOP_ARMY_END;
    }
    static bool IsAirTp(int32_t type)
    {
        return type >= Common::ACTOR_TROOP_AIR_START && type <= Common::ACTOR_TROOP_AIR_END;
    }
    static bool IsNavyTp(int32_t type)
    {
        return type >= Common::ACTOR_TROOP_NAVY_START && type <= Common::ACTOR_TROOP_NAVY_END;
    }
    static bool IsBuildingTp(int32_t type)
    {
        return type >= Common::ACTOR_BUILD_START && type <= Common::ACTOR_BUILD_END;
    }
    static bool IsCenterBuildingTp(int32_t type)
    {
        return type >= Common::ACTOR_BUILD_CB_START && type <= Common::ACTOR_BUILD_CB_END;
    }
    static bool IsSubBuildingTp(int32_t type)
    {
        return type >= Common::ACTOR_BUILD_SUB_START && type <= Common::ACTOR_BUILD_SUB_END;
    }
    static bool IsFacilitiyBuildingTp(int32_t type)
    {
        return type >= Common::FACILITIY_BUILD_START && type <= Common::FACILITIY_BUILD_END;
    }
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
