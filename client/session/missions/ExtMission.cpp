/*
 * Builds a mission's three targets from its table row, with progress 0 until Update sets it.
 */
#include "client/session/missions/ExtMission.h"

#include "client/core/ConfigSets.h"
#include "config/tables/mission.h"

const Mission* ExtMission::RowOf(int32_t id)
{
    return Config<TMission>().Get(id);
}

ExtMission::ExtMission(const Mission& row) : Proto(&row)
{
    // The index ties a target to its progress field in Update and to its place in GetPlace.
    const auto target = [&row](int32_t index, int32_t type, int32_t param1, int32_t param2) {
        return ExtMissionTarget{static_cast<MissionTargetType>(type), param1, param2, 0, row.id, index};
    };
    Targets = {target(0, row.tOne, row.tOnePOne, row.tOnePTwo), target(1, row.tTwo, row.tTwoPOne, row.tTwoPTwo),
               target(2, row.tThree, row.tThreePOne, row.tThreePTwo)};
}
